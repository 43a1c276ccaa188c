import { useFocusEffect } from '@react-navigation/native'
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react'
import type { Id } from '#/base/ids'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { store } from '#/core/store/store'
import { noRoad } from '#/jobs/OnTrip/createRoad'
import { createWay } from '#/jobs/OnTrip/createWay'
import type { RunningJob } from '#/jobs/OnTrip/JobService'
import { useEvents } from '#/jobs/useEvents'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { statusIn } from '#/live/inHand/standing'
import { goBackOrToWork } from '#/live/inHand/workScreens'
import { startOfBooking } from '#/rules/startOfBooking'
import { createUpcoming, type UpcomingService } from './createUpcoming'

/** The driver's road to the job's next stop. */
function useWayTo<Job extends RunningJob>({ service, route }: UpcomingService<Job>, job: Job | undefined) {
  const [road, setRoad] = useState(noRoad)
  const [way] = useState(() => createWay(route, setRoad))
  useEvents(['current_location'], fix => {
    if (job) way.lead(service.nextStop(job), fix)
  })

  useEffect(() => {
    if (job) way.lead(service.nextStop(job))
  }, [job, way, service])

  return { ...road, onMapRef: way.attach }
}

/** The logic of a booked job's screen before the start. */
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
  useEvents(Object.values(upcoming.cancelledBy), onCancelled)
  useEvents(['catch_up'], actions.onRetry)
  useFocusEffect(
    useCallback(() => {
      resetToHome()
      return handleAndroidBackButton(goBackOrToWork)
    }, [resetToHome]),
  )

  return {
    ...actions,
    ...useWayTo(upcoming, job),
    job,
    status: statusIn(upcoming.service, job ?? {}),
    hasFailed,
    loading: !job || !!isCompleting,
    /** When the job may be started, in milliseconds since the epoch. A job without a time may be started at once. */
    startsAt: (job && startOfBooking(upcoming.service.type, upcoming.bookedFor(job))) || 0,
  }
}

export type Upcoming = ReturnType<typeof useUpcoming<RunningJob>>
