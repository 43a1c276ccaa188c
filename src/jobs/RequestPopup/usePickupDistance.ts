import { useEffect, useEffectEvent, useState } from 'react'
import { useSelector } from 'react-redux'
import type { Coordinates } from '#/base/geo'
import type { RequestedPlace } from '#/core/records/job'
import { type State, store } from '#/core/store/store'
import { measureRoad } from '#/net/directions/DirectionsService'
import { getDirectionPath } from '#/net/directions/getDirectionPath'
import { pauseBefore, tryLater } from '#/platform/reachability'

type PickupDistance = {
  /** Metres; absent until they are known, like the minutes. */
  distance?: number
  time?: number
  path: readonly Coordinates[]
}

type Wanted = {
  withPath?: boolean
  /** Whether the estimate takes the traffic into account even if the company does not ask for that. */
  forceRealtime?: boolean
}

/** The driver's first known position on this screen. What he is shown begins there and does not move with him. */
export const useStart = (): Coordinates | undefined =>
  useSelector(
    ({ session }: State) => session.current_location?.region,
    known => !!known,
  )

/**
 * The distance and the time to the pickup, and on request the road there. Each question is repeated until it has an
 * answer. Both answers tell the distance and the time, and the later one counts.
 */
export function usePickupDistance(
  pickup: RequestedPlace | undefined,
  { withPath = false, forceRealtime = false }: Wanted = {},
) {
  const [found, setFound] = useState<PickupDistance>({ path: [] })

  const estimate = useEffectEvent(async (driver: Coordinates) => {
    const { estimated_distance, estimated_time } = await measureRoad(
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

  const driver = useStart()
  const isKnown = !!Number(pickup?.latitude) && !!Number(pickup?.longitude)
  useEffect(() => {
    if (!driver || !isKnown) return
    const retries = new Set<() => void>()
    let isOpen = true
    const ask = (question: typeof estimate, repeats = 0) =>
      question(driver).catch(error => {
        console.log('The way to the pickup is not known', error)
        if (isOpen) retries.add(tryLater(() => ask(question, repeats + 1), pauseBefore(repeats)))
      })
    ask(estimate)
    if (withPath) ask(findPath)
    return () => {
      isOpen = false
      for (const stop of retries) stop()
    }
  }, [driver, withPath, isKnown])

  return found
}
