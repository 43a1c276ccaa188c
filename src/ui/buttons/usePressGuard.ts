import { useRef, useState } from 'react'
import { fetchReachability } from '#/platform/reachability'
import { HURRY } from '#/platform/taps'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useLatest } from '#/ui/useLatest'

export type GuardedPress = {
  onPress?: () => void
  /** How long further presses are refused, in milliseconds; 2000 when 0 or absent. */
  onDoublePressDelay?: number
  /** Presses without a connection are answered by a toast. */
  checkInternet?: boolean
}

async function pressWhenConnected(onPress: () => void): Promise<void> {
  const { isConnected } = await fetchReachability()
  if (isConnected) onPress()
  else showErrorToast(Strings.please_check_internet)
}

type Guard = { name: string | undefined; isHurried: boolean }

/**
 * Refuses presses for a while after an accepted one, so that a hurried double tap acts once. A button that has got
 * another name does something else by then, and refuses them only until a hurried one is over.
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
