import { useFocusEffect } from '@react-navigation/native'
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react'
import { isKnownPlace, type LocationFix } from '#/base/geo'
import type { Id } from '#/base/ids'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { store } from '#/core/store/store'
import { backToWork } from '#/jobs/backToWork'
import { createDriverMarker } from '#/jobs/OnTrip/createDriverMarker'
import { createRoad, noRoad, roomAroundRoad } from '#/jobs/OnTrip/createRoad'
import type { RunningJob } from '#/jobs/OnTrip/JobService'
import { useEvents } from '#/jobs/useEvents'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import type { MapRef } from '#/ui/MyMap/createMapRef'
import { createUpcoming, type UpcomingService } from './createUpcoming'

/** The driver's car, and his road to the job's next stop. */
function useWayTo<Job extends RunningJob>({ service, route }: UpcomingService<Job>, job: Job | undefined) {
  const [way, setWay] = useState(noRoad)
  const [map, onMapRef] = useState<MapRef>()
  const [{ car, road }] = useState(() => ({ car: createDriverMarker(), road: createRoad(route, setWay) }))
  useEvents(['current_location'], (fix: LocationFix) => car.moveTo(fix))

  useEffect(() => {
    if (job) road.lead(service.nextStop(job))
  }, [job, road, service])

  useEffect(() => {
    const driver = store.getState().session.current_location?.region
    const stop = job && service.nextStop(job)
    const target = { latitude: Number(stop?.latitude), longitude: Number(stop?.longitude) }
    if (driver && isKnownPlace(target))
      map?.fitToCoordinates([driver, target], { edgePadding: roomAroundRoad() })
  }, [job, map, service])

  return { ...way, cordinates: car.place, onMapRef }
}

/** What goes on behind the screen of a scheduled job before its start. */
export function useUpcoming<Job extends RunningJob>(
  upcoming: UpcomingService<Job>,
  params: { trip?: { id?: Id } } | undefined,
) {
  const [{ screen, open, resetToHome, onCancelled, ...actions }] = useState(() =>
    createUpcoming(upcoming, params?.trip?.id ?? store.getState().trip.trip?.id),
  )
  const { job, hasFailed, isCompleting } = useSyncExternalStore(screen.subscribe, screen.read)

  useEffect(() => {
    startMQTTService()
    return open()
  }, [open])
  useEvents(Object.values(upcoming.cancelEvents), onCancelled)
  useFocusEffect(
    useCallback(() => {
      resetToHome()
      return handleAndroidBackButton(backToWork)
    }, [resetToHome]),
  )

  const minutesAhead =
    Number(store.getState().session.company_config?.[upcoming.schedule].minimum_start_time) || 0
  return {
    ...actions,
    ...useWayTo(upcoming, job),
    job,
    status: Number(job?.[upcoming.service.statusField]),
    hasFailed,
    loading: !job || !!isCompleting,
    /** Milliseconds since the epoch from which the job may be started. One without a time may be at once. */
    startsAt: (job && upcoming.bookedFor(job) - minutesAhead * 60_000) || 0,
  }
}

export type Upcoming = ReturnType<typeof useUpcoming<RunningJob>>
