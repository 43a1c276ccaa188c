import type { ComponentProps } from 'react'
import { useSelector } from 'react-redux'
import type { State } from '#/core/store/store'
import { MyMap } from './MyMap'

type Props = Pick<ComponentProps<typeof MyMap>, 'zoom' | 'onRef' | 'onPress' | 'children'>

/**
 * The home screen's map, which follows the driver. It is a component of its own, so that a new position redraws only the
 * map and not the whole home.
 */
export function DriverMap(props: Props) {
  const latitude = useSelector(({ session }: State) => session.current_location?.region.latitude)
  const longitude = useSelector(({ session }: State) => session.current_location?.region.longitude)
  return (
    <MyMap {...props} latitude={latitude} longitude={longitude} rotateEnabled={false} showsMyLocationButton />
  )
}
