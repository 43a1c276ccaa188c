import type { ComponentProps } from 'react'
import { useSelector } from 'react-redux'
import type { State } from '#/core/store/store'
import { MyMap } from './MyMap'

type Props = Pick<ComponentProps<typeof MyMap>, 'zoom' | 'onRef' | 'onPress' | 'children'>

/** The map that follows the driver on his home. Of that only this is drawn with each of his positions. */
export function DriverMap(props: Props) {
  const latitude = useSelector(({ session }: State) => session.current_location?.region.latitude)
  const longitude = useSelector(({ session }: State) => session.current_location?.region.longitude)
  return (
    <MyMap {...props} latitude={latitude} longitude={longitude} rotateEnabled={false} showsMyLocationButton />
  )
}
