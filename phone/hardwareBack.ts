import { offerPress, takePressesForModal } from './backPress'
import { exitApp, isRunning } from './exitApp'
import { isIPhone } from './phoneSystem'

/**
 * On Android, the browser calls this at a press on the back button, before it goes back in the page's history. Not every
 * browser has it.
 */
type CloseWatcher = { onclose: (() => void) | null }
declare const CloseWatcher: undefined | (new () => CloseWatcher)

const GUARD = 'back'
let isListening = false

/**
 * Acts like a press on the phone's back button: the latest listener is called first, and if none handles it, the
 * application closes. An iPhone has no such button: there a swipe from the edge goes back, and is easily made by mistake. So
 * it closes nothing.
 */
export function pressBack(): void {
  if (isRunning() && !offerPress() && !isIPhone()) exitApp()
}

/**
 * Adds an entry to the page's history. The browser's back button then goes back to the same page, and does not leave it.
 */
function guard(): void {
  if (isRunning()) history.pushState(GUARD, '')
}

/** So many swipes in a row, without a touch between them, stay in the application. */
const SWIPES = 5

let isGuardedByTouch = false

/**
 * An iPhone skips the entries that a page has added by itself, and a swipe then leads to the page before the application.
 * So the first touch after each swipe adds others.
 */
function guardByTouch(): void {
  if (isGuardedByTouch) return
  isGuardedByTouch = true
  for (let count = 0; count < SWIPES; count++) guard()
}

/**
 * Also watches the back button with a `CloseWatcher`. The history entry alone is not enough: the browser skips it if the
 * driver has not touched the page since the last press, so a second press in a row would leave the page.
 */
function watch(): void {
  if (typeof CloseWatcher === 'undefined' || !isRunning()) return
  new CloseWatcher().onclose = () => {
    try {
      pressBack()
    } finally {
      watch()
    }
  }
}

let ignoresSwipes = () => false

/** On an iPhone, a swipe back does nothing while `isIgnored` returns true. */
export function ignoreSwipesWhile(isIgnored: () => boolean): void {
  ignoresSwipes = isIgnored
}

function onPopState(): void {
  isGuardedByTouch = false
  try {
    if (!isIPhone() || !ignoresSwipes()) pressBack()
  } finally {
    guard()
  }
}

function onKeyDown(event: KeyboardEvent): void {
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return
  event.preventDefault()
  if (!event.repeat) pressBack()
}

/**
 * Hides the end of the key press from others. It has been handled already, and the side menu would close at it as well.
 */
function onKeyUp(event: KeyboardEvent): void {
  if (event.key === 'Escape') event.stopPropagation()
}

/** From now on, the browser's back button and the Escape key act as the phone's back button. */
export function listenToHardwareBack(): void {
  if (isListening) return
  isListening = true
  window.addEventListener('popstate', onPopState)
  document.addEventListener('keydown', onKeyDown)
  window.addEventListener('keyup', onKeyUp, true)
  if (isIPhone()) window.addEventListener('click', guardByTouch, true)
  if (history.state !== GUARD) guard()
  watch()
}

/**
 * For a screen that lies above all others like a modal: only it gets the presses on the back button, also if another
 * screen opens beneath it. Returns a function that ends this.
 */
export function holdBackButton(onPress: () => void): () => void {
  listenToHardwareBack()
  return takePressesForModal(onPress)
}
