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

/** How far the trip is, in one line. */
export function TripSummary({ trip, distance, time }: Props) {
  const key = TEXTS[Number(trip.trip_status)]
  if (key) return <StageText text={Strings[key]} />
  // Nobody knows how far it is before the road has been found. That takes a minute at least, though at its end no metre is
  // left. Where there is no road the phone counts from nothing.
  const isCounted = !trip.dropoff_location || !!Number(trip.is_manual)
  if (!time && !isCounted) return null
  return <WayAhead distance={distance} time={time} paymentMode={trip.payment_mode} />
}
