import { useIsHalf } from '#/ui/screen/useIsTurned'

const EDGE = 16
const STEP = 68

/**
 * Gives the buttons in a lower corner of the map their positions. `place` counts them from the corner. They stand one
 * above the other, but side by side if the map has only half of the screen and is too low for two.
 */
export function useCorner() {
  const isHalf = useIsHalf()
  return (side: 'start' | 'end', place: number): { start?: number; end?: number; bottom: number } => {
    const inward = EDGE + place * STEP
    return isHalf ? { [side]: inward, bottom: EDGE } : { [side]: EDGE, bottom: inward }
  }
}

/** The position of the button in the upper corner. In half a screen it stands close to the edge, else it would lie over SOS. */
export const useUpperCorner = () => ({ start: EDGE, top: useIsHalf() ? 4 : EDGE })
