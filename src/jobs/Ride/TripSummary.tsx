import { STATUS_ACCEPTED, STATUS_ARRIVED, STATUS_ARRIVING } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import { StageText, WayAhead } from '#/jobs/OnTrip/PanelSummary'
import { type StringKey, Strings } from '#/strings/Strings'

type Props = { trip: TripRecord; distance: number; time: number }

const TEXTS: { readonly [status: number]: StringKey | undefined } = {
  [STATUS_ACCEPTED]: 'Waytorider',
  [STATUS_ARRIVING]: 'Waytorider',
  [STATUS_ARRIVED]: 'Waitingforrider',
}

/** Tells in one line how far the trip has come. */
export function TripSummary({ trip, distance, time }: Props) {
  const key = TEXTS[Number(trip.trip_status)]
  if (key) return <StageText text={Strings[key]} />
  // Without a time the road has not been found yet: a known road takes at least a minute, even when no metre is left.
  // For a trip without a road the phone measures the time, which begins at 0.
  const isCounted = !trip.dropoff_location || !!Number(trip.is_manual)
  if (!time && !isCounted) return null
  return <WayAhead distance={distance} time={time} paymentMode={trip.payment_mode} />
}
