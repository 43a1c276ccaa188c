import { AccessibilityInfo } from 'react-native'

export type LocalNotification = {
  /** A notification replaces an earlier one with the same id. */
  id: string
  channelId: string
  title?: string
  message: string
  subText?: string
  /** The sound of another channel, to be played in place of that of `channelId`. */
  soundName?: string
  /** Handed to the listener when the driver taps the notification. */
  data?: Record<string, string>
  /** The driver cannot dismiss it. */
  ongoing?: boolean
  /** No sound of a channel, and none of the phone if a notification with the same id already shows. */
  onlyAlertOnce?: boolean
  /** Buttons under the text, where the phone draws them. */
  actions?: readonly { action: string; title: string }[]
}

/**
 * The handle is drawn just as wide as the margin of most screens, so it covers nothing. The area that takes touches is a
 * little wider.
 */
const STYLE = `
  .phone-tray { position: fixed; inset: 8px 8px auto; z-index: 10001; display: grid; gap: 8px; pointer-events: none;
    color: #1c1b1f; font-size: 14px; line-height: 1.4 }
  .phone-tray button { border: 0; color: inherit; background: #fff; font: inherit; cursor: pointer; pointer-events: auto }
  .phone-tray button:focus-visible { outline: 2px solid #1a56c4 }
  .phone-tray div { display: flex; border-radius: 14px; overflow: hidden; box-shadow: 0 4px 16px #0004 }
  .phone-tray .notice { flex: 1; min-width: 0; padding: 12px 16px; text-align: start; overflow-wrap: anywhere }
  .phone-tray .dismiss { width: 48px; font-size: 20px }
  .phone-tray b, .phone-tray span { display: block }
  .phone-tray b { font-family: var(--semibold); font-weight: 600 }
  .phone-tray small { color: #5f5f66; font-weight: 400 }
  .phone-tray .handle { position: absolute; inset-block-start: 40vh; inset-inline-end: -8px; width: 24px; height: 48px;
    padding: 0; border-inline-start: 8px solid #0000; border-start-start-radius: 16px; border-end-start-radius: 16px;
    color: #fff; background: #1c1b1fcc padding-box }
  [data-covered] .phone-tray { display: none }
  .phone-tray.folded div, .phone-tray:not(.folded) .handle, .phone-tray:not(.brief) .more { display: none }
  /* Leave the back button at the start of the header free. */
  .phone-tray.brief { inset-inline-start: 60px }
  /* On a map the back button is round and takes more room. */
  .phone-tray.brief.lower { inset-inline-start: 80px }
  .phone-tray.brief div ~ div { display: none }
  /* Two lines hold each message of the application itself. With a padding, part of a third line would show. */
  .phone-tray.brief .notice { display: -webkit-box; -webkit-box-orient: vertical; -webkit-line-clamp: 2; overflow: hidden;
    padding: 0; border: solid #fff; border-width: 10px 12px; line-height: 1.25 }
  .phone-tray.brief :is(b, span) { display: inline }
  /* Leave out the application's own name, so that the message has more room. */
  .phone-tray.brief .own { display: none }
  .phone-tray .more { justify-self: end; min-width: 44px; min-height: 28px; padding: 0 10px; border-radius: 14px;
    color: #fff; background: #1c1b1fcc; direction: ltr }
`

/** Milliseconds for which a new notification stays unfolded over the screen. */
const SHOWN_FOR = 6000
/** Milliseconds between two checks whether another screen has opened, with an address that must stay visible. */
const BETWEEN_LOOKS = 200

const tray = document.createElement('section')
tray.className = 'phone-tray'
tray.ariaLabel = 'Notifications'

/** A notice on the screen. Of those that the phone itself shows, only Chromium tells when that was. */
export type ShownNotice = Pick<LocalNotification, 'id' | 'data'> & { timestamp?: number }

/** The notices in the tray by their ids, the newest last. */
const notices = new Map<string, ShownNotice & { element: HTMLElement }>()
let folding: ReturnType<typeof setTimeout> | undefined
let placing: ReturnType<typeof setInterval> | undefined

function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className: string,
  ...children: (Node | string)[]
) {
  const node = document.createElement(tag)
  node.className = className
  node.append(...children)
  return node
}

function button(className: string, onclick: () => void, ...children: (Node | string)[]) {
  const node = element('button', className, ...children)
  node.type = 'button'
  node.onclick = onclick
  return node
}

/**
 * The bottom edge of the area at the top of the screen that no notice may cover: it shows the driver where he is going
 * and how.
 */
function footOfStop(): number | undefined {
  const { left, width } = document.body.getBoundingClientRect()
  const shown = document.elementsFromPoint(left + width / 2, 1).find(each => !tray.contains(each))
  return shown?.closest('[data-above-notices]')?.getBoundingClientRect().bottom
}

/** Puts the short notice below the part that tells the driver where to go, if the screen that shows now has one. */
function place(): void {
  const foot = footOfStop()
  tray.classList.toggle('lower', !!foot)
  tray.style.top = foot ? `${foot + 8}px` : ''
}

function setLook(look: '' | 'brief' | 'folded'): void {
  clearTimeout(folding)
  clearInterval(placing)
  tray.className = `phone-tray ${look}`
  tray.style.top = ''
}

/** Shows the notices over the screen for a few seconds: all of them, or with "brief" only the beginning of the newest. */
function unfold(look: '' | 'brief' = ''): void {
  setLook(look)
  if (look) {
    place()
    placing = setInterval(place, BETWEEN_LOOKS)
  }
  folding = setTimeout(() => setLook('folded'), SHOWN_FOR)
}

function draw(): void {
  if (notices.size === 0) {
    tray.remove()
    return
  }
  const handle = button('handle', () => unfold(), String(notices.size))
  handle.ariaLabel = `Notifications: ${notices.size}`
  const others = notices.size - 1
  const more = others > 0 ? [button('more', () => unfold(), `+${others}`)] : []
  const newestFirst = [...notices.values()].map(notice => notice.element).reverse()
  tray.replaceChildren(element('style', '', STYLE), handle, ...newestFirst, ...more)
  if (!tray.isConnected) document.body.append(tray)
}

export const shownInTray = (): ShownNotice[] => [...notices.values()]

/** Removes the notice with this id, or all notices if no id is given. */
export function removeFromTray(id?: string): void {
  if (id === undefined) notices.clear()
  else notices.delete(id)
  draw()
}

/**
 * Shows a notification in the page itself, where the phone shows none. After a few seconds it folds away, and a handle at
 * the edge of the screen brings it back.
 */
export function showInTray(
  { id, title = document.title, subText = '', message, data, ongoing, onlyAlertOnce }: LocalNotification,
  onTap: () => void,
) {
  const tap = () => {
    removeFromTray(id)
    onTap()
  }
  const isOwn = title === document.title
  const name = element('bdi', '', title, element('small', '', subText && ` ${subText}`))
  // A blank and not a margin, so that name and message stay apart even if one runs to the left and the other to the
  // right.
  const text = button(
    'notice',
    tap,
    element('b', isOwn ? 'own' : '', name),
    ' ',
    element('span', '', message),
  )
  // The message may be in another language than the application. The beginning of its text must show, so it decides the
  // direction.
  text.dir = 'auto'
  const notice = element('div', '', text)
  if (!ongoing) {
    const dismiss = button('dismiss', () => removeFromTray(id), '×')
    dismiss.ariaLabel = 'Dismiss'
    notice.append(dismiss)
  }
  if (!onlyAlertOnce || !notices.has(id))
    AccessibilityInfo.announceForAccessibility([title, subText, message].filter(Boolean).join(', '))
  notices.delete(id)
  notices.set(id, { id, data, timestamp: Date.now(), element: notice })
  draw()
  unfold('brief')
}
