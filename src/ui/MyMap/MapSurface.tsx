import isEqual from 'fast-deep-equal'
import { useEffect, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import type { Coordinates } from '#/base/geo'
import { Colors } from '#/config/look/Colors'
import { allEdges } from './createMapRef'
import { MapContext } from './mapContext'
import { UserLocation } from './UserLocation'
import { type OpenMapProps, useOpenMap } from './useOpenMap'

type Props = OpenMapProps & {
  showsUserLocation: boolean
  /** Called with each new position of the driver, as soon as the map is open. */
  onUserMove?: (place: Coordinates) => void
}

/** The map with its markers and lines. Until it has loaded, a plain area shows in its place. */
export function MapSurface({ showsUserLocation, driverIcon, onUserMove, children, ...props }: Props) {
  const container = useRef<View>(null)
  const open = useOpenMap(container, props)
  const { top, bottom, left, right } = allEdges(props.padding)

  useEffect(() => {
    const padding = { top, bottom, left, right }
    // Set it only if it has changed, because the map treats each call as a movement.
    if (open && !isEqual(padding, open.map.getPadding())) open.map.setPadding(padding)
  }, [open, top, bottom, left, right])

  return (
    <View style={styles.land}>
      <View ref={container} style={styles.map} />
      {open && (
        <MapContext value={open}>
          {children}
          {(showsUserLocation || onUserMove) && (
            <UserLocation
              isShown={showsUserLocation}
              icon={driverIcon}
              onMove={onUserMove}
              onStep={props.mapRef.step}
            />
          )}
        </MapContext>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  land: { position: 'absolute', inset: 0, backgroundColor: Colors.BlackColor300 },
  map: { flex: 1 },
})
