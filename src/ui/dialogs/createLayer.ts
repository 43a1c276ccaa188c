import { followScreens, NavigationService, openScreens } from '#/core/navigation/NavigationService'
import { areHandsFree } from '#/platform/hands'

/** Something that covers a screen: a question, a sheet or a spinner. */
export type Cover = {
  /**
   * The key of the screen to which the cover belongs, or "all" if it concerns the whole application. If absent, it
   * belongs to the screen that is asking now.
   */
  screen?: string
  /**
   * The cover opens by itself, so it waits until the driver touches nothing, types nothing and has no other question
   * before him.
   */
  comesByItself?: boolean
  /** Called once when the cover has closed, for whatever reason. */
  onClosed?: () => void
}

/**
 * Milliseconds between two questions. Without a pause, a quick second tap could answer the next one before the driver has
 * read it.
 */
const PAUSE = 500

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
}

/**
 * The screen for which the code that runs now is working, for example because it handles the answer to that screen's
 * question. Without a `screen` it is the top one.
 */
let asker: { screen?: string; comesByItself: boolean; wait: Wait } | undefined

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

const askingScreen = (): string | undefined => asker?.screen ?? screenInFront()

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

/**
 * Manages the covers of one kind, of which only one shows at a time. Each belongs to a screen: it is hidden while another
 * screen lies above, and closes with its own. A question stays until it is answered, and the next one waits behind it.
 * But if the answer itself leads to another question at once, that one comes first.
 */
export function createLayer<Content extends Cover>(
  draw: (content: Content | undefined) => void,
  /**
   * Whether two covers are the same. A cover that is shown again then replaces its earlier self, and does not wait behind
   * it.
   */
  isSame: (one: Content, other: Content) => boolean,
) {
  type Laid = { content: Content; screen: string | undefined; comesByItself: boolean }
  const isOver =
    (...keys: (string | undefined)[]) =>
    ({ screen }: Laid) =>
      [undefined, 'all', ...keys].includes(screen)
  let all: Laid[] = []
  let shown: Laid | undefined
  let isPlaceFree = false
  let nextLook: ReturnType<typeof setTimeout> | undefined

  /** The first screen may show a cover before the navigator knows the screen. Such a cover is assigned to it here. */
  function findOwners(): void {
    for (const laid of all) laid.screen ??= screenInFront()
  }

  function look(mayComeByItself = false): void {
    findOwners()
    const keys = openScreens().map(({ key }) => key)
    const isOpen = isOver(...keys)
    const gone = all.filter(each => !isOpen(each))
    all = all.filter(isOpen)
    const here = all.filter(isOver(keys.at(-1)))
    const next =
      here.find(each => each === shown) ??
      here.find(({ comesByItself }) => !comesByItself || (mayComeByItself && areHandsFree()))
    if (next?.content !== shown?.content) draw(next?.content)
    shown = next
    clearTimeout(nextLook)
    if (!next && here.length > 0) nextLook = setTimeout(look, PAUSE, true)
    for (const { content } of gone) content.onClosed?.()
  }

  function clear(): void {
    shown = undefined
    draw(undefined)
    clearTimeout(nextLook)
    if (all.length > 0) nextLook = setTimeout(look, PAUSE, true)
    isPlaceFree = true
    queueMicrotask(() => {
      isPlaceFree = false
    })
  }

  function close(laid: Laid | undefined): void {
    if (!laid || !all.includes(laid)) return
    all = all.filter(each => each !== laid)
    if (laid === shown) clear()
    laid.content.onClosed?.()
  }

  return {
    follow() {
      const stop = followScreens(look)
      return () => {
        clearTimeout(nextLook)
        stop()
      }
    },

    /** Adds a cover. Returns a function that closes it, whether it already shows or still waits. */
    lay(content: Content): () => void {
      const { screen = askingScreen(), comesByItself = !!asker?.comesByItself } = content
      const laid: Laid = { content, screen, comesByItself }
      findOwners()
      const same = all.findIndex(each => each.screen === laid.screen && isSame(each.content, content))
      const replaced = all[same]
      if (replaced) {
        laid.comesByItself &&= replaced.comesByItself
        all = all.with(same, laid)
      } else all = isPlaceFree ? [laid, ...all] : [...all, laid]
      if (replaced && replaced === shown) {
        // It stays on the screen, also if it came by itself: the driver may be about to answer it.
        shown = laid
        draw(content)
      }
      look()
      replaced?.content.onClosed?.()
      return () => close(laid)
    },

    /** Closes the cover that shows. */
    hide: () => close(shown),

    /**
     * Closes a cover of the asking screen. If that is the top screen and it has none, closes the latest cover of a
     * screen beneath.
     */
    hideOwn(): void {
      const own = all.find(isOver(askingScreen()))
      close(own ?? (asker?.screen ? undefined : all.at(-1)))
    },
  }
}
