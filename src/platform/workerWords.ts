// Types and names that the build script, the page and the service worker share.

/** A file of a build, as it stands in the service worker's list. */
export type BuildFile = {
  url: string
  /** A hash of the content. It tells versions apart, and the browser checks the loaded file against it. */
  integrity: string
  /**
   * When the file is loaded: while the worker is installed, when the page is idle, or only when the driver first needs
   * it.
   */
  held: 'first' | 'idle' | 'used'
  /** Set for the build's first script. Its address stands for the whole build. */
  isEntry?: boolean
}

/**
 * What a page can ask of the service worker, which answers whether it was done. Builds are named by their first script.
 */
export type WorkerTask =
  /** The page has started, so a newer worker that waits may take over. */
  | { task: 'note start' }
  /** The worker before it has seen that no page starts any more. */
  | { task: 'take over' }
  /** `used` lists the files that the page has loaded without the worker. */
  | { task: 'complete'; running: string; used: string[]; awaitsSignedUpdate: boolean }
  | { task: 'choose'; script: string }

/** The worker asks each page whether it is the one that works. */
export const WHO_WORKS = 'who works'

/** Tells the page that a push message or a tapped notification waits for it. */
export const HAS_MAIL = 'has mail'

/**
 * The same message in earlier builds. If `hasMail` is missing, the worker has not stored the tapped notification, and
 * only this message contains it.
 */
export type OldMail = { hasMail?: true; notification?: unknown }

/**
 * A parameter in the address of a page that is opened by a tap on a notification. Earlier builds look for a tapped
 * notification only if the address has it.
 */
export const TAPPED_PARAMETER = 'notification'

/** How every notification of the application looks and feels. */
export const NOTIFICATION_LOOK = {
  icon: 'edition/icon-192.png',
  badge: 'edition/ic_notification_icon.png',
  vibrate: [300],
}
