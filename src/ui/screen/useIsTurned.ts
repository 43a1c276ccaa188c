import { useWindowDimensions } from 'react-native'

/** Whether the phone is held sideways. Otherwise the application's area is never this wide, not even in a wide window. */
export const useIsTurned = (): boolean => useWindowDimensions().width > 500

/**
 * Whether the application's area is too low to open something above a button: on a phone held sideways, or if the
 * application has only half of the screen.
 */
export const useIsLow = (): boolean => useWindowDimensions().height <= 500

/** Whether the application shares the screen with another one, above or below it. */
export const useIsHalf = (): boolean => {
  const isTurned = useIsTurned()
  return useIsLow() && !isTurned
}
