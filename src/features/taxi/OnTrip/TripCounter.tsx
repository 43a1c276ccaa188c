import { useSelector } from 'react-redux'
import { STATUS_ARRIVED } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { TripRecord } from '#/core/records/taxi'
import { WaitCounter } from '#/jobs/OnTrip/WaitCounter'
import { isWaiting, secondsWaited } from '#/jobs/OnTrip/waitingPeriods'
import type { TripControl } from './createTripControl'

type Props = { trip: TripRecord; control: TripControl }

/** Shows how long the driver has waited at the pickup, or also on the way if waiting is charged. */
export function TripCounter({ trip, control }: Props) {
  const waits = useSelector(() => isWaiting(trip))
  const status = Number(trip.trip_status)
  const isCharged = EditionConfig.waitingTimerEnabled
  return (
    <WaitCounter
      readSeconds={isCharged ? () => secondsWaited(trip, status) : control.secondsAtPickup}
      icon={status === STATUS_ARRIVED ? undefined : waits ? 'stop' : 'play-arrow'}
      onPress={isCharged ? control.startStopWaitingTimer : undefined}
    />
  )
}
