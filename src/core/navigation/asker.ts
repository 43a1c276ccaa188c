import { NavigationService, openScreens } from './NavigationService'

/** The key of the top screen, not counting requests. `undefined` before the first screen is open. */
export const screenInFront = (): string | undefined => openScreens().at(-1)?.key

/** All that follows from one press of the driver, or from the opening of a screen, and how long he waits for it. */
export type Wait = {
  /** The milliseconds for which a spinner has covered his work, whatever it was shown for. */
  covered: number
  /** Whether a spinner has shown for it. */
  hasSpinner?: boolean
  /** He has waited long enough: he was told of a failure, and no spinner shows for this any more. */
  isOver: boolean
  /** Called when the wait is over. */
  onOver: Set<() => void>
  /** Whether a failure is not shown, because the driver would think that it concerns what he does by then. */
  isQuiet?: (errorCode?: number) => boolean
}

/**
 * The screen for which the code that runs now is working, for example because it handles the answer to that screen's
 * question. Without a `screen` it is the top one.
 */
type Asker = { screen?: string; comesByItself: boolean; wait: Wait }
let asker: Asker | undefined

/** Without an asker, what shows now belongs to the top screen, and does not come by itself. */
export const presentAsker = (): Asker | undefined => asker

/** The wait to which the code that runs now belongs. Unless it handles an answer, a new one begins. */
export function presentWait(): Wait {
  if (!asker) {
    const begun = { comesByItself: false, wait: { covered: 0, isOver: false, onOver: new Set<() => void>() } }
    asker = begun
    queueMicrotask(() => {
      if (asker === begun) asker = undefined
    })
  }
  return asker.wait
}

/** The key of the screen to which a dialog belongs that opens now. */
export const askingScreen = (): string | undefined => asker?.screen ?? screenInFront()

/**
 * Whether the screen for which the current code works has closed. That code must then open no other screen, for instance
 * that of a job.
 */
export const hasAskerClosed = (): boolean =>
  !!asker?.screen && !NavigationService.isOpen({ key: asker.screen })

/** Remembers the current asker. Returns a function that restores it. */
function noteAsker() {
  const screen = askingScreen()
  const isRepeated = !!asker?.comesByItself
  const wait = presentWait()
  return (comesByItself = isRepeated): void => {
    // If the asking screen is still on top, do not fix it: the answer may open the next screen and show a dialog there.
    asker = { screen: screen === screenInFront() ? undefined : screen, comesByItself, wait }
  }
}

/**
 * Call this when a request to the server is sent, and handle the reply inside the function that it returns. Dialogs shown
 * there belong to the screen that sent the request, and close with it. Pass `comesByItself` if the application has
 * repeated the request without the driver's doing.
 */
export function rememberAsker(): (act: () => void, comesByItself?: boolean) => void {
  const resume = noteAsker()
  return (act, comesByItself) => {
    const before = asker
    resume(comesByItself)
    try {
      act()
    } finally {
      asker = before
    }
  }
}

/**
 * Like `rememberAsker`, for a promise. After a plain `await` it is not known any more which screen has asked. After
 * `await keepAsker(answer)`, all code up to the next `await` still works for the screen that asks now. So does the first
 * `then` of the returned promise, but not a second one chained to that.
 */
export function keepAsker<Value>(answer: Promise<Value>): Promise<Value> {
  const resume = noteAsker()
  return new Promise((resolve, reject) => {
    // The code after the caller's `await` runs in its own microtask, right between the two that are queued here.
    const settleBy =
      <Given>(settle: (given: Given) => void) =>
      (given: Given) => {
        queueMicrotask(resume)
        settle(given)
        queueMicrotask(() => {
          asker = undefined
        })
      }
    answer.then(settleBy(resolve), settleBy(reject))
  })
}
