import { followScreens, openScreens } from '#/core/navigation/NavigationService'

/** What is laid over a screen, and the key of that screen. Without one it lies over all. */
type Laid<Content> = { content: Content; screen: string | undefined; isAnswered: boolean }

/** The key of the screen before the driver, for whoever asks him something later. */
export const screenInFront = (): string | undefined => openScreens().at(-1)?.key

/**
 * What the application lays over a screen belongs to that screen: it waits while another lies above, and goes with it. What
 * waits for an answer is never replaced: the next one stands behind it.
 */
export function createTurnsOver<Content extends { onClosed?: () => void }>(
  draw: (content: Content | undefined) => void,
  isSame: (one: Content, other: Content) => boolean,
) {
  let waiting: Laid<Content>[] = []
  let shown: Laid<Content> | undefined

  function look(): void {
    const keys = openScreens().map(({ key }) => key)
    const isOpen = ({ screen }: Laid<Content>) => screen === undefined || keys.includes(screen)
    const gone = waiting.filter(each => !isOpen(each))
    waiting = waiting.filter(isOpen)
    const next = waiting.find(({ screen }) => screen === undefined || screen === keys.at(-1))
    if (next?.content !== shown?.content) draw(next?.content)
    shown = next
    for (const { content } of gone) content.onClosed?.()
  }

  function close(laid: Laid<Content> | undefined): void {
    if (!laid || !waiting.includes(laid)) return
    waiting = waiting.filter(each => each !== laid)
    look()
    laid.content.onClosed?.()
  }

  return {
    follow: () => followScreens(look),

    /** Returns the function that takes it away, be it shown or not. */
    lay(content: Content, screen: string | undefined): () => void {
      const laid: Laid<Content> = { content, screen, isAnswered: false }
      const before = waiting.findIndex(
        each => each.isAnswered || (each.screen === screen && isSame(each.content, content)),
      )
      const replaced = waiting[before]
      waiting = replaced ? waiting.with(before, laid) : [...waiting, laid]
      look()
      replaced?.content.onClosed?.()
      return () => close(laid)
    },

    /** Takes away what the driver sees. False when that is nothing of this. */
    hide(): boolean {
      const isShown = !!shown
      close(shown)
      return isShown
    },

    /** What is laid while the driver's answer is acted upon takes the place of the question. */
    answer(act: (() => void) | undefined): void {
      const answered = shown
      if (answered) answered.isAnswered = true
      try {
        act?.()
      } finally {
        if (answered) answered.isAnswered = false
      }
    },
  }
}
