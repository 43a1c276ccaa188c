import { askingScreen, presentAsker, screenInFront } from '#/core/navigation/asker'
import { followScreens, openScreens } from '#/core/navigation/NavigationService'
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
      const { screen = askingScreen(), comesByItself = !!presentAsker()?.comesByItself } = content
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
      close(own ?? (presentAsker()?.screen ? undefined : all.at(-1)))
    },
  }
}
