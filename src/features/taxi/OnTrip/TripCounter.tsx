import { useSelector } from 'react-redux'
import { STATUS_ARRIVED } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { type State, setSessionField, store } from '#/core/store/store'
import { WaitCounter } from '#/jobs/OnTrip/WaitCounter'
import { waitedSeconds } from './waitedSeconds'

type Props = { status: number; onStartStop: () => void }

const keepWaitingTime = (seconds: number) => store.dispatch(setSessionField('waitingTime', seconds))

/** How long the driver has waited at the pickup, or on the way where that is charged. */
export function TripCounter({ status, onStartStop }: Props) {
  const periods = useSelector(({ trip }: State) => trip.waitingTimers)
  const isAtPickup = status === STATUS_ARRIVED
  const isWaiting = !!periods?.some(({ end }) => end === undefined)
  return (
    <WaitCounter
      readSeconds={() => waitedSeconds(status)}
      onTick={isAtPickup ? keepWaitingTime : undefined}
      icon={isAtPickup ? undefined : isWaiting ? 'stop' : 'play-arrow'}
      onPress={EditionConfig.waitingTimerEnabled ? onStartStop : undefined}
    />
  )
}
