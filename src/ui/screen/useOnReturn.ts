import { useFocusEffect } from '@react-navigation/native'
import { useCallback, useRef } from 'react'
import { useLatest } from '#/ui/useLatest'

/** Calls `act` each time that the driver comes back to the screen, from another one or from a request. */
export function useOnReturn(act: () => void): void {
  const isFirstVisit = useRef(true)
  const actNow = useLatest(act)
  useFocusEffect(
    useCallback(() => {
      if (!isFirstVisit.current) actNow()
      isFirstVisit.current = false
    }, [actNow]),
  )
}
