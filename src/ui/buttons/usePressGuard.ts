import { useRef, useState } from 'react'
import { fetchReachability } from '#/platform/reachability'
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

/** Refuses presses for a while after an accepted one, so that a hurried double tap acts once. */
export function usePressGuard({ onPress, onDoublePressDelay, checkInternet }: GuardedPress) {
  const [isGuarded, setIsGuarded] = useState(false)
  const act = useLatest(onPress)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  const press = () => {
    if (timer.current) return
    setIsGuarded(true)
    timer.current = setTimeout(() => {
      timer.current = undefined
      setIsGuarded(false)
    }, onDoublePressDelay || 2000)
    if (checkInternet) pressWhenConnected(act)
    else act()
  }
  return { isGuarded, press }
}
