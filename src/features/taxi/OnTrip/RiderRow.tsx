/*
 * Builds the rider's row by choosing whose name, photo and number to show, then handing them to
 * CustomerRow. The trip record supplies the identity, while rating, trip count and price arrive as
 * separate props. Edition switches decide whether the price and count lines appear and how a call
 * is placed.
 */
import { StyleSheet, Text } from 'react-native'
import { useSelector } from 'react-redux'
import type { State } from '#/app/core/store/store'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Utils } from '#/config/resources/Utils'
import { CustomerRow } from '#/features/jobs/OnTrip/CustomerRow'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'
import { contactNumber, passengerOf } from './contact'
import type { OnTripState } from './onTripState'

type Props = Pick<OnTripState, 'trip' | 'loading' | 'userRatings' | 'userTripsCount' | 'pricingOnTrip'>

const Line = ({ text }: { text: string }) => <Text style={styles.line}>{text}</Text>

/** The rider, or the one whom he has the driver pick up. */
export function RiderRow({ trip, loading, userRatings, userTripsCount, pricingOnTrip }: Props) {
  const isVerificationShown = useSelector(
    ({ session }: State) => session.company_config?.module_config.verified_user_enabled === 'Y',
  )
  const { user } = trip
  // passengerOf gives an empty record when nobody travels in the rider's place, so this is then
  // undefined and the rider's own name is used.
  const passenger = passengerOf(trip).first_name

  // The number is worked out at the press, from the trip of the latest render. contactNumber
  // prefers the passenger's phone and falls back to the rider's.
  function call(): void {
    const number = contactNumber(trip)
    if (EditionConfig.engageServiceEnable) Utils.callEnageOnTrip(number)
    else Utils.dialCall(number)
  }

  // Without a user the row shows the guest label and gets no photo or call handler. A named
  // passenger blanks the photo, so the rider's picture never stands beside another person's name.
  // The verified mark has three states: undefined when it doesn't apply, otherwise true or false,
  // so '0' gives false and '1' true.
  return (
    <CustomerRow
      isLoading={loading}
      name={user ? passenger || `${user.first_name ?? ''} ${user.last_name ?? ''}` : Strings.Guest}
      isVerified={isVerificationShown && user ? !!Number(user.is_verified) : undefined}
      photo={user && (passenger ? '' : (user.image ?? ''))}
      rating={userRatings}
      onCall={user && call}
      above={
        EditionConfig.onTripPricing &&
        pricingOnTrip && (
          <Line text={Strings.formatString(Strings.estTripPrice, Utils.formatAmount(pricingOnTrip.amount))} />
        )
      }
      beneath={
        EditionConfig.showTripCountOnTrip &&
        userTripsCount !== undefined && (
          <Line text={Strings.formatString(Strings.UserHasCompleted, userTripsCount)} />
        )
      }
    />
  )
}

const styles = StyleSheet.create({
  line: textStyle('regular', 14, Colors.BlackColor700),
})
