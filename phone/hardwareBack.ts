import { offerPress, takePressesForModal } from './backPress'
import { exitApp, isRunning } from './exitApp'

/** Not every browser has it. On Android the back button asks it to close before the page's history is touched. */
type CloseWatcher = { onclose: (() => void) | null }
declare const CloseWatcher: undefined | (new () => CloseWatcher)

const GUARD = 'back'
let isListening = false

/** A press of the phone's back button: the latest listener is asked first; when none wants it, the application closes. */
export function pressBack(): void {
  if (isRunning() && !offerPress()) exitApp()
}

/** One entry more in the page's history, for a press of the browser's back button to use up. */
function guard(): void {
  if (isRunning() && history.state !== GUARD) history.pushState(GUARD, '')
}

/**
 * The browser passes over history entries of a page that was not touched since, so that a second press in a row would
 * leave the page.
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

function onPopState({ state }: PopStateEvent): void {
  if (state === GUARD) return
  try {
    pressBack()
  } finally {
    guard()
  }
}

function onKeyDown(event: KeyboardEvent): void {
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return
  event.preventDefault()
  if (!event.repeat) pressBack()
}

/** The press has been handled; the navigator's drawer would close at this event as well. */
function onKeyUp(event: KeyboardEvent): void {
  if (event.key === 'Escape') event.stopPropagation()
}

/** Makes the browser's back button and Escape the phone's back button. */
export function listenToHardwareBack(): void {
  if (isListening) return
  isListening = true
  window.addEventListener('popstate', onPopState)
  document.addEventListener('keydown', onKeyDown)
  window.addEventListener('keyup', onKeyUp, true)
  guard()
  watch()
}

/** For a screen that lies above all others, as a modal does: whatever opens beneath it hears of no press. */
export function holdBackButton(onPress: () => void): () => void {
  listenToHardwareBack()
  return takePressesForModal(onPress)
}
