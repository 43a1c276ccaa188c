import { useEffect, useState } from 'react'
import { type ImageURISource, StyleSheet, View } from 'react-native'
import { type Coordinates, isKnownPlace, metresBetween } from '#/base/geo'
import { Colors } from '#/config/look/Colors'
import { store } from '#/core/store/store'
import { positionService } from '#/platform/position'
import { useLatest } from '#/ui/useLatest'
import { createMovingPlace } from './createMovingPlace'
import { MapMarker } from './MapMarker'
import { useMap } from './mapContext'

/**
 * Metres. Shorter moves are ignored: even a phone that lies still reports slightly different positions. Those would turn
 * the car around, and have the map drawn again and again.
 */
const SHORTEST_MOVE = 5

type Props = {
  isShown: boolean
  icon?: ImageURISource
  /** Called with each new position of the driver. */
  onMove?: (place: Coordinates) => void
  /** Called at each step of the animation from one position to the next. */
  onStep: (place: Coordinates) => void
}

/** The driver on the map: his car, or a dot. */
export function UserLocation({ isShown, icon, onMove, onStep }: Props) {
  const { map } = useMap()
  const [start] = useState(() => store.getState().session.current_location?.region)
  const [driver] = useState(() => createMovingPlace(start))
  const tell = useLatest(onMove)

  useEffect(() => {
    let last = start
    return positionService.follow(
      ({ latitude, longitude }) => {
        const place = { latitude, longitude }
        if (isKnownPlace(last) && metresBetween(last, place) < SHORTEST_MOVE) return
        last = place
        // Without animation if another screen hides the map.
        driver.glideTo(place, map.getContainer().checkVisibility() ? undefined : 0)
        tell(place)
      },
      () => {},
    )
  }, [map, start, driver, tell])

  useEffect(() => driver.follow(onStep), [driver, onStep])

  if (!isShown) return null
  return (
    <MapMarker coordinate={driver} image={icon}>
      {!icon && <View style={styles.dot} />}
    </MapMarker>
  )
}

const styles = StyleSheet.create({
  dot: {
    width: 20,
    height: 20,
    borderWidth: 3,
    borderColor: Colors.Defaultwhite,
    borderRadius: 10,
    backgroundColor: Colors.LightBlueColor700,
    boxShadow: '0 0 0 6px rgba(50, 122, 206, 0.2), 0 1px 4px rgba(0, 0, 0, 0.4)',
  },
})
