import { useWindowDimensions } from 'react-native'

/** Whether the phone lies on its side. Upright, and in a wide window, the application's area is narrower. */
export const useIsTurned = (): boolean => useWindowDimensions().width > 500

/** Whether there is no room to open something above a button: on a turned phone, or in half a screen. */
export const useIsLow = (): boolean => useWindowDimensions().height <= 500

/** Whether the application has half a screen, beneath or above another. */
export const useIsHalf = (): boolean => {
  const isTurned = useIsTurned()
  return useIsLow() && !isTurned
}
