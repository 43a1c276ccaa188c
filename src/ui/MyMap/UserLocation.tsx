import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import type { Coordinates } from '#/base/geo'
import { Colors } from '#/config/look/Colors'
import { positionService } from '#/platform/position'
import { useLatest } from '#/ui/useLatest'
import { createMovingPlace } from './createMovingPlace'
import { MapMarker } from './MapMarker'
import { useMap } from './mapContext'

/** Metres. A phone that lies still reports places all around it; the map rests through them. */
const SMALLEST_STEP = 3

type Props = { isShown: boolean; onMove?: (place: Coordinates) => void }

/** A dot where the phone is. */
export function UserLocation({ isShown, onMove }: Props) {
  const { LngLat } = useMap()
  const [dot] = useState(() => createMovingPlace())
  const tell = useLatest(onMove)

  useEffect(() => {
    let last: InstanceType<typeof LngLat> | undefined
    return positionService.follow(
      ({ latitude, longitude }) => {
        const place = new LngLat(longitude, latitude)
        if (last && place.distanceTo(last) < SMALLEST_STEP) return
        last = place
        dot.glideTo({ latitude, longitude })
        tell({ latitude, longitude })
      },
      () => {},
    )
  }, [LngLat, dot, tell])

  if (!isShown) return null
  return (
    <MapMarker coordinate={dot}>
      <View style={styles.dot} />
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
