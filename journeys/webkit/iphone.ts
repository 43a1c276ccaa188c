// What runs first in a page, so that WebKit on a computer acts as that of an iPhone.
import { drawNothing } from '#/testing/drawNothing'
import { town } from '../../backend/town/town'
import { watchTaps } from '../../scripts/taps.mjs'
import { UNTIL_WORDS } from '../languageSteps'
import { changeTimers } from '../timers'
import { noteTold } from '../toldTexts'
import { ERRANDS, OWN } from './frontServer'

/** What a page notes for the journey: the permissions for which it has asked, and the sounds that it has played. */
export type Notes = { asked: string[]; heard: string[]; asking?: HTMLInputElement }

/** Tells the journey what goes wrong in the page without stopping it. */
function tellFaults(address: string): void {
  // WebKit cancels what a page still loads when it is left, and that is no fault.
  let isLeft = false
  addEventListener('beforeunload', () => {
    isLeft = true
  })
  const tell = (...fault: unknown[]) => {
    if (isLeft) return
    fetch(address, { method: 'POST', keepalive: true, body: fault.map(String).join(' ') }).catch(() => {})
  }
  const { error } = console
  console.error = (...words: unknown[]) => {
    error(...words)
    tell(...words)
  }
  addEventListener('error', ({ message, error }) => tell(message, error?.stack))
  addEventListener('unhandledrejection', ({ reason }) => tell(reason, reason?.stack))
}

/**
 * The questions that a phone asks its driver. While a script drives WebKit, it refuses some and leaves others open. This
 * driver says "yes" to all, but like Safari the page may only ask for notifications in a touch, and never learns the
 * state of the position's permission.
 */
function answerQuestions({ latitude, longitude }: { latitude: number; longitude: number }): void {
  const page = window as unknown as Notes
  page.asked = []
  const isInTouch = () => navigator.userActivation.isActive
  // The window keeps its name over a reload.
  const isAllowed = () => window.name === 'notifications allowed'

  Object.defineProperty(Notification, 'permission', { get: () => (isAllowed() ? 'granted' : 'default') })
  Notification.requestPermission = async () => {
    if (!isAllowed() && !isInTouch()) return 'denied'
    page.asked.push('notifications')
    window.name = 'notifications allowed'
    return 'granted'
  }

  const coords = { latitude, longitude, accuracy: 10, speed: null }
  Geolocation.prototype.getCurrentPosition = done => {
    if (!page.asked.includes('position')) page.asked.push('position')
    setTimeout(() => done({ coords, timestamp: Date.now() } as GeolocationPosition))
  }
  Permissions.prototype.query = async () =>
    Object.assign(new EventTarget(), { state: 'prompt' }) as PermissionStatus
}

/**
 * A finger presses what it has touched, even if that moves away under it. The mouse for which WebKit takes it does not, so
 * then the tap counts as refused, and is repeated.
 */
function holdFinger(): void {
  let pressed: Element | null | undefined
  addEventListener(
    'pointerdown',
    ({ target }) => {
      pressed = target instanceof Element ? target.closest('button, [role=button]') : undefined
    },
    true,
  )
  addEventListener(
    'click',
    event => {
      if (event.isTrusted && pressed?.isConnected && !pressed.contains(event.target as Node))
        event.stopImmediatePropagation()
    },
    true,
  )
}

/** Notes which sounds WebKit really lets the page play. */
function listen(): void {
  const page = window as unknown as Notes
  page.heard = []
  const { play } = HTMLMediaElement.prototype
  HTMLMediaElement.prototype.play = async function () {
    await play.call(this)
    page.heard.push(new URL(this.src).pathname)
  }
}

/** The event that has a page run the scripts which it finds at the front server, also after a reload. */
export const ERRANDS_BEGIN = 'errands'

function runErrands(address: string, begin: string): void {
  async function runNext(): Promise<void> {
    const script = await (await fetch(address)).text()
    if (!script) return
    const result = await new Promise(done => new Function('done', script)(done))
    await fetch(address, { method: 'POST', body: JSON.stringify(result) })
  }
  function repeat(): void {
    sessionStorage.setItem(begin, 'yes')
    runNext()
      .catch(() => {})
      .then(() => setTimeout(repeat, 50))
  }
  if (sessionStorage.getItem(begin)) repeat()
  else addEventListener(begin, repeat, { once: true })
}

/** Leaves the page without its service worker, which would fetch the whole build. */
function refuseWorker(): void {
  ServiceWorkerContainer.prototype.register = () => new Promise(() => {})
}

/** Keeps the field with which the page asks for a file. No script can use the browser's own dialog. */
function keepFileField(): void {
  const { click } = HTMLInputElement.prototype
  HTMLInputElement.prototype.click = function () {
    if (this.type === 'file') (window as unknown as Notes).asking = this
    else click.call(this)
  }
}

/** Runs in the service worker, which else refuses the files that have a script put before their own. */
function trustFiles(): void {
  globalThis.Request = class extends Request {
    constructor(file: RequestInfo | URL, init?: RequestInit) {
      super(file, { ...init, integrity: '' })
    }
  }
}

/** Runs in pages and workers: takes away what iOS 16.4 lacks and this WebKit has. */
function growOld(): void {
  const without = (owner: object | undefined, names: string) => {
    for (const name of names.split(' ')) delete (owner as Record<string, unknown> | undefined)?.[name]
  }
  const page = globalThis as Partial<typeof globalThis>
  without(globalThis, 'Iterator URLPattern cookieStore')
  without(AbortSignal, 'any')
  without(ArrayBuffer.prototype, 'transfer transferToFixedLength')
  without(Map, 'groupBy')
  without(Object, 'groupBy')
  without(Promise, 'withResolvers try')
  without(Response, 'json')
  without(Uint8Array, 'fromBase64 fromHex')
  without(Uint8Array.prototype, 'toBase64 toHex')
  without(URL, 'canParse parse')
  without(URLSearchParams.prototype, 'size')
  without(
    Set.prototype,
    'union intersection difference symmetricDifference isSubsetOf isSupersetOf isDisjointFrom',
  )
  const iterators = Object.getPrototypeOf(Object.getPrototypeOf([].values()))
  without(iterators, 'map filter take drop flatMap reduce toArray forEach some every find')
  // The word for upright pictures is unknown there, and an unknown word fails.
  const { createImageBitmap: create } = globalThis
  globalThis.createImageBitmap = async (...args: unknown[]) => {
    if (args.some(each => Object(each).imageOrientation === 'from-image')) throw new TypeError('Type error')
    return Reflect.apply(create, globalThis, args)
  }
  delete (ReadableStream.prototype as Partial<ReadableStream>)[Symbol.asyncIterator]
  without(page.Document?.prototype, 'startViewTransition')
  without(page.Element?.prototype, 'checkVisibility getHTML setHTMLUnsafe')
  without(page.HTMLDialogElement?.prototype, 'requestClose')
  without(page.HTMLElement?.prototype, 'popover showPopover hidePopover togglePopover')
  without(page.PointerEvent?.prototype, 'getCoalescedEvents getPredictedEvents')
}

/** Writes the call of a function, to run in the page. */
const callOf = <Arguments extends unknown[]>(work: (...args: Arguments) => void, ...args: Arguments) =>
  `(${work})(${args.map(each => JSON.stringify(each)).join()});`

export function firstScripts(isOld: boolean, hasServiceWorker: boolean): { page: string; worker: string } {
  const old = isOld ? callOf(growOld) : ''
  const page = [
    old,
    hasServiceWorker ? '' : callOf(refuseWorker),
    callOf(tellFaults, OWN),
    callOf(answerQuestions, town),
    callOf(runErrands, ERRANDS, ERRANDS_BEGIN),
    callOf(listen),
    callOf(keepFileField),
    callOf(watchTaps),
    callOf(holdFinger),
    callOf(noteTold),
    // After just as long a page tells its service worker that it has started well, and a newer worker may wait for that.
    hasServiceWorker ? '' : callOf(changeTimers, UNTIL_WORDS),
    callOf(drawNothing),
  ]
  return { page: page.join(''), worker: callOf(trustFiles) + old }
}
