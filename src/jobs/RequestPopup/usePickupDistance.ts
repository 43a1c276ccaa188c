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

/** Milliseconds. The request rings for half a minute. */
const BEFORE_RETRY = 3000

/**
 * How far the driver is from the pickup, and on request the road there, asked for until it is known. Of two answers the
 * later one counts.
 */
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

  const isKnown = !!pickup
  useEffect(() => {
    const driver = store.getState().session.current_location?.region
    if (!driver || !isKnown) return
    const retries = new Set<ReturnType<typeof setTimeout>>()
    let isOpen = true
    const ask = (question: typeof estimate) =>
      question(driver).catch(error => {
        console.log('The way to the pickup is not known', error)
        if (isOpen) retries.add(setTimeout(() => ask(question), BEFORE_RETRY))
      })
    ask(estimate)
    if (withPath) ask(findPath)
    return () => {
      isOpen = false
      retries.forEach(clearTimeout)
    }
  }, [withPath, isKnown])

  return found
}
