import { type RefObject, useEffect } from 'react'
import type { View } from 'react-native'
import { followSideways, type Sideways } from '#/platform/swipes'
import { useLatest } from './useLatest'

/** Calls `onMove` when a finger that moves sideways over the view has come far enough. */
export function useSideways(
  view: RefObject<View | null>,
  isEnough: (move: Sideways) => boolean,
  onMove: () => void,
): void {
  const act = useLatest(onMove)
  useEffect(() => followSideways(view.current, isEnough, act), [view, isEnough, act])
}
