import { useSelector } from 'react-redux'
import type { Coordinates, Degrees } from '#/base/geo'
import { listOf } from '#/base/listOf'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Images } from '#/config/look/Images'
import type { State } from '#/core/store/store'
import type { MapRef } from '#/ui/MyMap/createMapRef'
import { MapMarker } from '#/ui/MyMap/MapMarker'
import { MapPolyline } from '#/ui/MyMap/MapPolyline'
import { MyMap } from '#/ui/MyMap/MyMap'

/** A place of the job, as the server writes it. */
type Place = { latitude?: Degrees; longitude?: Degrees; address?: string }

type Props = {
  pickup: Place
  dropoff: Place
  wayPoints?: readonly Place[]
  /** The part of the road to the next stop that is still ahead. */
  path: readonly Coordinates[]
  /** The corner of the button that brings the map back to the driver. Without it there is no such button. */
  myLocationPosition?: 'left' | 'right'
  onRef: (map: MapRef) => void
}

const toCoordinates = ({ latitude, longitude }: Place) => ({
  latitude: Number(latitude),
  longitude: Number(longitude),
})

/** A map with the driver, his road and the places of the job. */
export function JobMap({ pickup, dropoff, wayPoints, path, ...map }: Props) {
  const latitude = useSelector(({ session }: State) => session.current_location?.region.latitude)
  const longitude = useSelector(({ session }: State) => session.current_location?.region.longitude)
  return (
    <MyMap
      {...map}
      latitude={latitude}
      longitude={longitude}
      cacheEnabled={false}
      rotateEnabled
      driverIcon={EditionConfig.showDriverIconOnTrip ? Images.ic_driver_marker : undefined}
      showsMyLocationButton={!!map.myLocationPosition}
    >
      {path.length > 0 && <MapPolyline coordinates={path} />}
      <MapMarker coordinate={toCoordinates(pickup)} image={Images.ic_pick_up_marker} />
      {listOf(wayPoints).map((place, index) => (
        <MapMarker
          // biome-ignore lint/suspicious/noArrayIndexKey: a road may pass a place twice
          key={index}
          title={place.address ?? undefined}
          coordinate={toCoordinates(place)}
          image={Images.ic_pick_up_marker}
        />
      ))}
      <MapMarker coordinate={toCoordinates(dropoff)} image={Images.ic_drop_off_marker} />
    </MyMap>
  )
}
