/*
 * Picks what a driver reads about a trip: a fixed phrase while the status has an entry in a small
 * table, otherwise the distance, a payment picture and the time. The status is tested first, so
 * the distance and time props matter only for statuses outside the table.
 */
import { Image, StyleSheet, Text } from 'react-native'
import type { TripRecord } from '#/app/core/records/taxi'
import {
  PAYMENT_MODE_IMAGE,
  STATUS_ACCEPTED,
  STATUS_ARRIVED,
  STATUS_ARRIVING,
} from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Utils } from '#/config/resources/Utils'
import { type StringKey, Strings } from '#/strings/Strings'

type Props = { trip: TripRecord; distance: number; time: number }

const TEXTS: { readonly [status: number]: StringKey | undefined } = {
  [STATUS_ACCEPTED]: 'Waytorider',
  [STATUS_ARRIVING]: 'Waytorider',
  [STATUS_ARRIVED]: 'Waitingforrider',
}

/** How far the trip is, in one line. */
export function TripSummary({ trip, distance, time }: Props) {
  // A missing status becomes NaN here, matches no entry and falls through to the figures.
  const key = TEXTS[Number(trip.trip_status)]
  if (key)
    return (
      <Text numberOfLines={1} style={styles.text}>
        {Strings[key]}
      </Text>
    )
  // Zero hides the time and the payment picture too, so no half-filled line appears.
  if (!distance) return null
  // The time is rounded to two decimals: 7.5 reaches the text as "7.50".
  return (
    <>
      <Text style={styles.text}>{Utils.formatDistance(distance)}</Text>
      <Image source={PAYMENT_MODE_IMAGE(Number(trip.payment_mode))} style={styles.icon} />
      <Text style={styles.text}>{Strings.formatString(Strings.timeInMin, time.toFixed(2))}</Text>
    </>
  )
}

const styles = StyleSheet.create({
  text: {
    color: Colors.BlackColor900,
    fontFamily: Fonts.name.semibold,
    fontSize: Fonts.size._18px,
    fontVariant: ['tabular-nums'],
  },
  icon: { width: 24, height: 24 },
})
