import { useEffect, useState } from 'react'
import { I18nManager, StyleSheet, View } from 'react-native'
import type { Coordinates } from '#/base/geo'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import type { RequestedPlace } from '#/core/records/job'
import type { MapRef } from '#/ui/MyMap/createMapRef'
import { MapMarker } from '#/ui/MyMap/MapMarker'
import { MapPolyline } from '#/ui/MyMap/MapPolyline'
import { MyMap } from '#/ui/MyMap/MyMap'
import { onceDrawn } from '#/ui/onceDrawn'
import { useStart } from './usePickupDistance'

type Props = { pickup?: RequestedPlace; path?: readonly Coordinates[] }

/** The width that the button in the corner takes from the map, and half that of a pin beside it. */
const BUTTON = 90

/** Opening the map keeps the page busy, so it waits until the driver sees what he decides by. */
function useIsSeen(): boolean {
  const [isSeen, setIsSeen] = useState(false)
  useEffect(() => onceDrawn(() => setIsSeen(true)), [])
  return isSeen
}

/** A map with the driver and the pickup. */
export function PickupMap({ pickup, path }: Props) {
  const start = useStart()
  const [map, setMap] = useState<MapRef>()
  const isSeen = useIsSeen()
  const latitude = Number(pickup?.latitude) || undefined
  const longitude = Number(pickup?.longitude) || undefined

  useEffect(() => {
    const end = I18nManager.getConstants().isRTL ? 'left' : 'right'
    map?.keepInView([start ?? {}, { latitude, longitude }], { [end]: BUTTON }, true)
  }, [map, start, latitude, longitude])

  if (!isSeen) return <View style={styles.land} />
  return (
    <MyMap
      latitude={start?.latitude}
      longitude={start?.longitude}
      zoom={17}
      driverIcon={Images.ic_driver_marker}
      onRef={setMap}
    >
      {!!path?.length && <MapPolyline coordinates={path} />}
      {latitude !== undefined && (
        <MapMarker
          coordinate={{ latitude, longitude }}
          image={Images.ic_pick_up_marker}
          title={pickup?.address ?? undefined}
        />
      )}
    </MyMap>
  )
}

// Looks like a map that has not loaded yet.
const styles = StyleSheet.create({ land: { flex: 1, backgroundColor: Colors.BlackColor300 } })
