import type { ReactNode } from 'react'
import type { ImageURISource } from 'react-native'
import type { Coordinates } from '#/base/geo'
import type { Edges } from './createMapRef'
import type { StyleRule } from './mapStyle'
import type { Handling } from './openMap'

/** The middle of what the map shows, and the degrees that it spans. */
export type Region = Coordinates & { latitudeDelta: number; longitudeDelta: number }

/** What the map itself gets. */
export type MapProps = Handling & {
  zoom?: number
  /** Shows the driver in place of the dot, and turns to where he drives. */
  driverIcon?: ImageURISource
  /** Room that is kept free for panels. */
  padding?: Edges
  customMapStyle?: readonly StyleRule[]
  onMapReady?: () => void
  onRegionChange?: () => void
  onRegionChangeComplete?: (region: Region) => void
  onPanDrag?: () => void
  onPress?: () => void
  children?: ReactNode
}
