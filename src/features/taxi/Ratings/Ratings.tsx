/*
 * Lays out the closing screen of a taxi trip: the money on top, then the tip, the text about the
 * rider and the rating. The calls and the state live in useRatings, and the markup here only picks
 * what to show from its result. TripEndScreen gets giveRating as the action of its button, so
 * rating and leaving are one step for the driver.
 */
import { StyleSheet, Text } from 'react-native'
import { fullName } from '#/base/joinWords'
import { PAYMENT_MODE_RATING } from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { TripRecord } from '#/core/records/taxi'
import { passengerOf } from '#/jobs/Ride/contact'
import { RatingPanel } from '#/jobs/TripEnd/RatingPanel'
import { TipLine } from '#/jobs/TripEnd/TipLine'
import { TripEndScreen } from '#/jobs/TripEnd/TripEndScreen'
import { UnreadAmount } from '#/jobs/TripEnd/UnreadAmount'
import { toNumber } from '#/live/fare/fareParts'
import { Strings } from '#/strings/Strings'
import { Settlement, SettlementToCome } from './Settlement'
import { useRatings } from './useRatings'

/** The name of the person whom the driver has driven. */
function nameRider(trip: TripRecord): string {
  // The passenger's first name is used as it is. Only without one does the account's full name
  // appear, set into a sentence, and without an account the result is empty.
  const passenger = passengerOf(trip).first_name
  if (passenger) return passenger
  if (!trip.user) return ''
  return Strings.formatString(Strings.plsTripRate, fullName(trip.user))
}

/** The end of a taxi trip: the driver collects the money and rates the rider. */
export function Ratings({ route }: { route: { params: RouteParams['Ratings'] } }) {
  const { trip } = route.params
  // What is not named here lands in rating and goes to RatingPanel as props, so a new field of
  // useRatings reaches the panel unless it is taken out here.
  const { tripFare, unread, isAsking, askAgain, openBreakdown, tip, giveRating, ...rating } = useRatings(trip)
  // An unread notice and the settlement can show together, as when the fare is known but the
  // wallet's part is not. The placeholder shows only during the first asking, before there is a
  // fare. Without a user_id there is nobody to rate, so the panel is left out and the button reads
  // as done.
  return (
    <TripEndScreen
      title={`${Strings.trip_no}${trip.trip_number ?? ''}`}
      buttonTitle={trip.user_id ? Strings.btnRATERIDER.toLocaleUpperCase() : Strings.btndone}
      isWaiting={isAsking}
      onDone={giveRating}
      money={
        <>
          {unread && (
            <UnreadAmount
              label={PAYMENT_MODE_RATING(toNumber(trip.payment_mode))}
              unread={unread === 'fare' ? Strings.totalTripAmount : Strings.amountWallet}
              isAsking={isAsking}
              onRetry={askAgain}
            />
          )}
          {!tripFare && isAsking && <SettlementToCome />}
          {tripFare && (
            <Settlement fare={tripFare} paymentMode={trip.payment_mode} onOpenBreakdown={openBreakdown} />
          )}
          {toNumber(tripFare?.promocode_discount) > 0 && (
            <Text style={styles.note}>{`(${Strings.PromoCodeApplied})`}</Text>
          )}
        </>
      }
    >
      <TipLine tip={tip} />
      <Text style={styles.description}>{`${Strings.TripDescription}\n ${nameRider(trip)}`}</Text>
      {!!trip.user_id && <RatingPanel {...rating} />}
    </TripEndScreen>
  )
}

const styles = StyleSheet.create({
  note: {
    color: Colors.BlackColor700,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._16px,
    textAlign: 'center',
  },
  description: {
    color: Colors.BlackColor900,
    fontFamily: Fonts.name.medium,
    fontSize: Fonts.size._17px,
    textAlign: 'center',
  },
})
