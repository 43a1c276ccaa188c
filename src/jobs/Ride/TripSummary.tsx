import { View } from 'react-native'
import { STATUS_ACCEPTED, STATUS_ARRIVED, STATUS_ARRIVING } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import { StageText, WayAhead } from '#/jobs/OnTrip/PanelSummary'
import { type StringKey, Strings } from '#/strings/Strings'

type Props = {
  trip: TripRecord
  distance: number
  time: number
  /** Whether the line stays empty while there is no distance to tell. */
  isEmptyAtZero?: boolean
}

const TEXTS: { readonly [status: number]: StringKey | undefined } = {
  [STATUS_ACCEPTED]: 'Waytorider',
  [STATUS_ARRIVING]: 'Waytorider',
  [STATUS_ARRIVED]: 'Waitingforrider',
}

/** Tells in one line how far the trip has come. */
export function TripSummary({ trip, distance, time, isEmptyAtZero }: Props) {
  const key = TEXTS[Number(trip.trip_status)]
  if (key) return <StageText text={Strings[key]} />
  const isLoaded = Number(trip.trip_status) > 0
  // The button that unfolds the details then has no text, but a screen reader needs its name.
  if (!isLoaded || (isEmptyAtZero && !distance)) return <View role="img" aria-label={Strings.details} />
  return <WayAhead distance={distance} time={time} paymentMode={trip.payment_mode} />
}
