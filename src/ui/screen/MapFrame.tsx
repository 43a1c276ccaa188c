import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useIsTurned } from './useIsTurned'

type Props = {
  /** Stands above the map. */
  head?: ReactNode
  map: ReactNode
  /** Stands beneath the map. */
  children: ReactNode
}

/** It tells the driver where to go: the page's notices begin beneath it. */
const KEPT_FREE = { dataSet: { aboveNotices: '' } }

/** A map with what belongs to it. On a turned phone it stands beside that, as high as the screen. */
export function MapFrame({ head, map, children }: Props) {
  const isTurned = useIsTurned()
  // The map stays the same view, and need not load again.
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
  // What floats over a low map must not cover what stands above it.
  map: { overflow: 'hidden' },
  turned: { paddingEnd: MAP_WIDTH },
  beside: { position: 'absolute', top: 0, bottom: 0, end: 0, width: MAP_WIDTH },
})
