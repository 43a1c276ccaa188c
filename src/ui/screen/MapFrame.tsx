import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useIsTurned } from './useIsTurned'

type Props = {
  /** The part above the map. */
  head?: ReactNode
  map: ReactNode
  /** The part below the map. */
  children: ReactNode
}

/** Marks the part above the map, which tells the driver where to go. Notices in the page are placed below it. */
const KEPT_FREE = { dataSet: { aboveNotices: '' } }

/**
 * A map with other content above and below it. On a phone held sideways, the map is beside that content and as high as
 * the screen.
 */
export function MapFrame({ head, map, children }: Props) {
  const isTurned = useIsTurned()
  // The map is the same view in both layouts, so that it is not loaded again when the phone is turned.
  return (
    <View style={[styles.fill, isTurned && styles.turned]}>
      {head && <View {...(isTurned ? { style: styles.fill } : KEPT_FREE)}>{head}</View>}
      <View style={[styles.map, isTurned ? styles.beside : styles.fill]}>{map}</View>
      {children}
    </View>
  )
}

const MAP_WIDTH = '55%'

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // Cuts off what floats over a low map, so that it does not cover the part above.
  map: { overflow: 'hidden' },
  turned: { paddingEnd: MAP_WIDTH },
  beside: { position: 'absolute', top: 0, bottom: 0, end: 0, width: MAP_WIDTH },
})
