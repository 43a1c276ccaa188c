import { followScreens, NavigationService, openScreens } from '#/core/navigation/NavigationService'
import { areHandsFree } from '#/platform/hands'

/** What the application lays over a screen. */
export type Cover = {
  /** The key of the screen to which it belongs; "all" for what concerns the application. That of who asks when absent. */
  screen?: string
  /** Nobody has asked for it: it waits until the driver has neither a finger, a text nor an answer to give. */
  comesByItself?: boolean
  /** Hears once that it is gone, whoever has hidden it. */
  onClosed?: () => void
}

/** Milliseconds between two questions, lest a hurried second tap answers the next one unread. */
const PAUSE = 500

/** The key of the screen before the driver, requests aside. Nothing while none stands. */
export const screenInFront = (): string | undefined => openScreens().at(-1)?.key

/** For whom the application acts just now. Without a screen that is whichever is in front. */
let asker: { screen?: string; comesByItself: boolean } | undefined

const askingScreen = (): string | undefined => asker?.screen ?? screenInFront()

/** Whether the screen for which the application acts just now has closed, as for a job: it may open no other any more. */
export const hasAskerClosed = (): boolean =>
  !!asker?.screen && !NavigationService.isOpen({ key: asker.screen })

/** Returns the function that makes who asks now the asker again. */
function noteAsker() {
  const screen = askingScreen()
  const isRepeated = !!asker?.comesByItself
  return (comesByItself = isRepeated): void => {
    // One that is still in front may open the next screen and lay something over that.
    asker = { screen: screen === screenInFront() ? undefined : screen, comesByItself }
  }
}

/**
 * To be called with a question to the server. The function that it returns deals with the answer: what that shows belongs
 * to the screen that has asked, and goes with it. A question that is repeated for the driver also `comesByItself`.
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
 * The same for what is awaited. An `await` forgets who has asked, but `await keepAsker(answer)` does not: all that follows,
 * up to the next `await`, belongs to the screen that asks now. So does what its `then` calls, but nothing chained to that.
 */
export function keepAsker<Value>(answer: Promise<Value>): Promise<Value> {
  const resume = noteAsker()
  return new Promise((resolve, reject) => {
    // Whoever waits goes on in a microtask of his own, and that comes right between these two.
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
 * The place of one kind of cover. Each belongs to a screen: it waits while another lies above, and goes with it. What waits
 * for an answer is never replaced, and the next stands behind it; but what its button opens at once takes its place.
 */
export function createLayer<Content extends Cover>(
  draw: (content: Content | undefined) => void,
  /** Asked for again before it is answered, it takes its own place. */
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

  /** A first screen asks as it opens, before it stands: what is laid then is its own all the same. */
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

    /** Returns the function that takes it away, be it shown or not. */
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
      if (replaced === shown) shown = undefined
      look()
      replaced?.content.onClosed?.()
      return () => close(laid)
    },

    /** Takes away what the driver sees. */
    hide: () => close(shown),

    /** Takes away what the asking screen has laid; without any, what still lies over a screen beneath. */
    hideOwn(): void {
      const own = all.find(isOver(askingScreen()))
      close(own ?? (asker?.screen ? undefined : all.at(-1)))
    },
  }
}
