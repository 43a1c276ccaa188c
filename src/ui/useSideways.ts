import { type RefObject, useEffect } from 'react'
import type { View } from 'react-native'
import { followSideways, type Sideways } from '#/platform/swipes'
import { useLatest } from './useLatest'

/** Leaves a finger that moves sideways over the view to whoever follows it there, and tells how far it has come. */
export function useSideways(view: RefObject<View | null>, follow?: (move: Sideways) => void): void {
  const latest = useLatest(follow)
  useEffect(() => followSideways(view.current, latest), [view, latest])
}
