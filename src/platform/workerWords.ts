// What the build, the page and the service worker must agree on.

/** One file of a build, as the service worker's list has it. */
export type BuildFile = {
  url: string
  /** Tells this content from any other, and lets the browser check it. */
  integrity: string
  /** When it is fetched: as the worker is installed, when the page is idle, or not before somebody wants it. */
  held: 'first' | 'idle' | 'used'
  /** Of the build's first script, whose address names the build. */
  isEntry?: boolean
}

/** What a page asks of the service worker, which answers whether it is done. Builds go by their first scripts. */
export type WorkerTask =
  | { task: 'note start' }
  /** `used` lists what the page has loaded, maybe before there was a worker. */
  | { task: 'complete'; running: string; used: string[]; awaitsSignedUpdate: boolean }
  | { task: 'choose'; script: string }

/** The worker's question to each page, which answers whether it is the application. */
export const WHO_WORKS = 'who works'

/** Tells the page that a push message or a tapped notification waits for it. */
export const HAS_MAIL = 'has mail'

/** How earlier builds say the same. Without `hasMail` a tapped notification does not wait anywhere, but is in here. */
export type OldMail = { hasMail?: true; notification?: unknown }

/** In the address of a page that is opened for a tapped notification. Earlier builds look for one only there. */
export const TAPPED_PARAMETER = 'notification'

/** How every notification of the application looks and feels. */
export const NOTIFICATION_LOOK = {
  icon: 'edition/icon-192.png',
  badge: 'edition/ic_notification_icon.png',
  vibrate: [300],
}
