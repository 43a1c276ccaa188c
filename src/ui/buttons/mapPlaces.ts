import { useWindowDimensions } from 'react-native'

/** On a turned phone the map has no room for two things above each other: the upper one then stands beside the lower. */
export const useIsMapLow = (): boolean => useWindowDimensions().height < 500

/** The place of the upper of two buttons at a side of the map. */
export const useUpperPlace = () => (useIsMapLow() ? { side: 84, bottom: 16 } : { side: 16, bottom: 84 })
