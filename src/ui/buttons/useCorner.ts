import { useIsHalf } from '#/ui/screen/useIsTurned'

const EDGE = 16
const STEP = 68

/**
 * Tells each button in a lower corner of a map its place, counted from the corner. They float above each other, and beside
 * each other in half a screen, where the map is too low for two.
 */
export function useCorner() {
  const isHalf = useIsHalf()
  return (side: 'start' | 'end', place: number): { start?: number; end?: number; bottom: number } => {
    const inward = EDGE + place * STEP
    return isHalf ? { [side]: inward, bottom: EDGE } : { [side]: EDGE, bottom: inward }
  }
}
