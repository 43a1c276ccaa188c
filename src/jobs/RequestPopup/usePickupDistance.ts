import { useEffect, useEffectEvent, useState } from 'react'
import type { Coordinates } from '#/base/geo'
import type { RequestedPlace } from '#/core/records/job'
import { store } from '#/core/store/store'
import { getDistance } from '#/net/directions/DirectionsService'
import { getDirectionPath } from '#/net/directions/getDirectionPath'

type PickupDistance = {
  /** Metres. */
  distance: number
  /** Minutes. */
  time: number
  path: readonly Coordinates[]
}

type Wanted = {
  withPath: boolean
  /** The estimate follows the traffic, also where the company does not ask for that. */
  forceRealtime?: boolean
}

/** How far the driver is from the pickup, and on request the road there. Of two answers the later one counts. */
export function usePickupDistance(
  pickup: RequestedPlace | undefined,
  { withPath, forceRealtime = true }: Wanted,
) {
  const [found, setFound] = useState<PickupDistance>({ distance: 0, time: 0, path: [] })

  const estimate = useEffectEvent(async (driver: Coordinates) => {
    const { estimated_distance, estimated_time } = await getDistance(
      {
        pickup_latitude: driver.latitude,
        pickup_longitude: driver.longitude,
        dropoff_latitude: pickup?.latitude,
        dropoff_longitude: pickup?.longitude,
      },
      forceRealtime,
    )
    setFound(({ path }) => ({ path, distance: estimated_distance, time: Number(estimated_time) }))
  })

  const findPath = useEffectEvent(async (driver: Coordinates) => {
    const {
      path,
      distance = 0,
      time = 0,
    } = await getDirectionPath({
      lastLocation: driver,
      dropoffLat: pickup?.latitude,
      dropoffLng: pickup?.longitude,
      distance: 0,
      time: 0,
      companyId: store.getState().session.company?.company_id,
    })
    if (path?.length) setFound({ path, distance, time })
  })

  useEffect(() => {
    const driver = store.getState().session.current_location?.region
    if (!driver) return
    const note = (error: unknown) => console.log('The way to the pickup is not known', error)
    estimate(driver).catch(note)
    if (withPath) findPath(driver).catch(note)
  }, [withPath])

  return found
}
