import { View } from 'react-native'
import { STATUS_ACCEPTED, STATUS_ARRIVED, STATUS_ARRIVING } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import type { JobService } from '#/jobs/OnTrip/JobService'
import { StageText, WayAhead } from '#/jobs/OnTrip/PanelSummary'
import { type StringKey, Strings } from '#/strings/Strings'

type Props = {
  service: Pick<JobService<TripRecord>, 'isMeasured'>
  trip: TripRecord
  distance: number
  time: number
}

const TEXTS: { readonly [status: number]: StringKey | undefined } = {
  [STATUS_ACCEPTED]: 'Waytorider',
  [STATUS_ARRIVING]: 'Waytorider',
  [STATUS_ARRIVED]: 'Waitingforrider',
}

/** Tells in one line how far the trip has come. */
export function TripSummary({ service, trip, distance, time }: Props) {
  const key = TEXTS[Number(trip.trip_status)]
  if (key) return <StageText text={Strings[key]} />
  // Without a time the road has not been found yet: a known road takes at least a minute, even when no metre is left.
  // What the phone measures itself begins at 0. A taxi trip that was booked without a destination has neither a road nor
  // a measurement: "0.00 km" would stay there to its end.
  const isKnown = !!time || service.isMeasured?.(trip)
  // The button that unfolds the details then has no text, but a screen reader needs its name.
  if (!isKnown) return <View role="img" aria-label={Strings.details} />
  return <WayAhead distance={distance} time={time} paymentMode={trip.payment_mode} />
}
