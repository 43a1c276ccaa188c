import { View } from 'react-native'
import { STATUS_ACCEPTED, STATUS_ARRIVED, STATUS_ARRIVING, TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import { StageText, WayAhead } from '#/jobs/OnTrip/PanelSummary'
import { type StringKey, Strings } from '#/strings/Strings'

type Props = { type: number; trip: TripRecord; distance: number; time: number }

const TEXTS: { readonly [status: number]: StringKey | undefined } = {
  [STATUS_ACCEPTED]: 'Waytorider',
  [STATUS_ARRIVING]: 'Waytorider',
  [STATUS_ARRIVED]: 'Waitingforrider',
}

/** Tells in one line how far the trip has come. */
export function TripSummary({ type, trip, distance, time }: Props) {
  const key = TEXTS[Number(trip.trip_status)]
  if (key) return <StageText text={Strings[key]} />
  // Without a time the road has not been found yet: a known road takes at least a minute, even when no metre is left.
  // For a trip from the street, and for a rental without a destination, the phone measures both, and they begin at 0. A
  // taxi trip that was booked without a destination is not measured: "0.00 km" would stay there to its end.
  const isCounted = !!Number(trip.is_manual) || (type === TRIP_TYPE_RENTAL && !trip.dropoff_location)
  // The button that unfolds the details then has no text, but a screen reader needs its name.
  if (!time && !isCounted) return <View role="img" aria-label={Strings.details} />
  return <WayAhead distance={distance} time={time} paymentMode={trip.payment_mode} />
}
