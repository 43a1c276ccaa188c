import { type RefObject, useEffect } from 'react'
import type { View } from 'react-native'
import { followSideways, type Sideways } from '#/platform/swipes'
import { useLatest } from './useLatest'

/** Tells how far a finger has come that moves sideways over the view. */
export function useSideways(view: RefObject<View | null>, follow: (move: Sideways) => void): void {
  const latest = useLatest(follow)
  useEffect(() => followSideways(view.current, latest), [view, latest])
}
