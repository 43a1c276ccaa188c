import type { ReactNode } from 'react'
import type { ImageURISource } from 'react-native'
import type { Coordinates } from '#/base/geo'
import type { Edges } from './createMapRef'
import type { StyleRule } from './mapStyle'
import type { Handling } from './openMap'

/** The part of the world that the map shows: its centre, and its height and width in degrees. */
export type Region = Coordinates & { latitudeDelta: number; longitudeDelta: number }

/** The props that are passed on to the map itself. */
export type MapProps = Handling & {
  zoom?: number
  /** A picture for the driver, in place of the dot. It turns in the direction in which he drives. */
  driverIcon?: ImageURISource
  /** The edges that panels cover, so nothing important is shown there. */
  padding?: Edges
  customMapStyle?: readonly StyleRule[]
  onMapReady?: () => void
  onRegionChange?: () => void
  onRegionChangeComplete?: (region: Region) => void
  onPanDrag?: () => void
  onPress?: () => void
  children?: ReactNode
}
