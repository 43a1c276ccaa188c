import { useRef, useState } from 'react'
import { fetchReachability } from '#/platform/reachability'
import { HURRY } from '#/platform/taps'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useLatest } from '#/ui/useLatest'

export type GuardedPress = {
  onPress?: () => void
  /** Milliseconds for which further presses are ignored. If 0 or absent, 2000 is used. */
  onDoublePressDelay?: number
  /** If true, a press without a connection only shows a message. */
  checkInternet?: boolean
}

async function pressWhenConnected(onPress: () => void): Promise<void> {
  const { isConnected } = await fetchReachability()
  if (isConnected) onPress()
  else showErrorToast(Strings.please_check_internet)
}

type Guard = { name: string | undefined; isHurried: boolean }

/**
 * Ignores further presses for a while, so that a quick double tap acts only once. If the button has a new name after the
 * press, it now does something else. Then only presses in the first moment are ignored, which belong to the double tap.
 */
export function usePressGuard({ onPress, onDoublePressDelay, checkInternet }: GuardedPress, name?: string) {
  const [drawn, setDrawn] = useState<Guard>()
  const guard = useRef(drawn)
  const act = useLatest(onPress)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const holds = (one: Guard | undefined) => !!one && (one.isHurried || one.name === name)

  const hold = (next: Guard | undefined) => {
    guard.current = next
    setDrawn(next)
  }
  const press = () => {
    if (holds(guard.current)) return
    const delay = onDoublePressDelay || 2000
    hold({ name, isHurried: true })
    clearTimeout(timer.current)
    timer.current = setTimeout(
      () => {
        if (delay <= HURRY) return hold(undefined)
        hold({ name, isHurried: false })
        timer.current = setTimeout(() => hold(undefined), delay - HURRY)
      },
      Math.min(delay, HURRY),
    )
    if (checkInternet) pressWhenConnected(act)
    else act()
  }
  return { isGuarded: holds(drawn), press }
}
