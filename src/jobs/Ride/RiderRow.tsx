import { StyleSheet, Text } from 'react-native'
import { fullName } from '#/base/joinWords'
import { isOn } from '#/config/codes/isOn'
import { Colors } from '#/config/look/Colors'
import type { TripRecord } from '#/core/records/taxi'
import { CustomerRow } from '#/jobs/OnTrip/CustomerRow'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'
import { contactNumber, passengerOf } from './contact'

type Props = {
  trip: TripRecord
  loading: boolean
  userRatings?: number
  userTripsCount?: number
  /** What the trip has cost so far. */
  runningFare?: number
  isVerificationShown?: boolean
  /** As for `CustomerRow`. */
  call?: (number: string) => void
}

const Line = ({ text }: { text: string }) => <Text style={styles.line}>{text}</Text>

/** The rider, or the passenger for whom he has booked the ride. */
export function RiderRow({
  trip,
  loading,
  userRatings,
  userTripsCount,
  runningFare,
  isVerificationShown,
  call,
}: Props) {
  const { user } = trip
  const passenger = passengerOf(trip).first_name

  return (
    <CustomerRow
      isLoading={loading}
      name={user ? passenger || fullName(user) : Strings.Guest}
      isVerified={isVerificationShown && user ? isOn(user.is_verified) : undefined}
      photo={user && (passenger ? '' : (user.image ?? ''))}
      rating={userRatings}
      number={contactNumber(trip)}
      call={call}
      above={
        runningFare !== undefined && (
          <Line text={Strings.formatString(Strings.estTripPrice, formatAmount(runningFare))} />
        )
      }
      beneath={
        userTripsCount !== undefined && (
          <Line text={Strings.formatString(Strings.UserHasCompleted, userTripsCount)} />
        )
      }
    />
  )
}

const styles = StyleSheet.create({
  // The fare changes all the time. With figures of the same width the line does not wrap now and then.
  line: { ...textStyle('regular', 13, Colors.BlackColor700), fontVariant: ['tabular-nums'] },
})
