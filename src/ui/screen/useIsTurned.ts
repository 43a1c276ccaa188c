import { useWindowDimensions } from 'react-native'

/** Whether the phone lies on its side. Upright, and in a wide window, the application's area is narrower. */
export const useIsTurned = (): boolean => useWindowDimensions().width > 500
