/*
 * Shows the end of a rental: the fare, how it is paid, the tip and the rating of the rider.
 * `useRentalFare` supplies the fare, tells which amount could not be read and offers another
 * attempt. `Payment` splits the total into the wallet's part and the rest, and `Share` draws each
 * of them. The button at the bottom hands the rating to `useRating`, which is given `leaveJobEnd`
 * as the way out.
 */
import { useState } from 'react'
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { fullName } from '#/base/joinWords'
import {
  PAYMENT_MODE,
  PAYMENT_MODE_IMAGE,
  PAYMENT_MODE_SHORT,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { PAYMENT_WALLET } from '#/config/codes/paymentCodes'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { FareToCome, FareTotal } from '#/jobs/TripEnd/FareTotal'
import { RatingPanel } from '#/jobs/TripEnd/RatingPanel'
import { restOf } from '#/jobs/TripEnd/restOf'
import { TipLine } from '#/jobs/TripEnd/TipLine'
import { TripEndScreen } from '#/jobs/TripEnd/TripEndScreen'
import { UnreadAmount } from '#/jobs/TripEnd/UnreadAmount'
import { useRating } from '#/jobs/TripEnd/useRating'
import { useTaxDetails } from '#/jobs/TripEnd/useTaxDetails'
import { useTip } from '#/jobs/TripEnd/useTip'
import { toNumber } from '#/live/fare/fareParts'
import { leaveJobEnd } from '#/live/inHand/showJobEnd'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { Tooltip } from '#/ui/dialogs/Tooltip'
import { textStyle } from '#/ui/textStyle'
import { useRentalFare } from './useRentalFare'

type ShareProps = { icon: ImageSourcePropType | undefined; name: string; amount: number; explanation: string }

/** The part of the fare that is paid in one way. A tap explains what the driver has to do about it. */
function Share({ icon, name, amount, explanation }: ShareProps) {
  // Each share keeps its own flag, so opening one explanation does not open the other.
  const [isExplained, setIsExplained] = useState(false)
  // The same text stands on the button and at the start of the explanation, so the two amounts
  // cannot differ.
  const written = `(${formatAmount(amount)})`
  return (
    <Tooltip
      text={`${written} ${explanation}`}
      visible={isExplained}
      style={styles.fill}
      onClose={() => setIsExplained(false)}
    >
      <Clickable style={styles.share} onPress={() => setIsExplained(true)}>
        <View style={styles.line}>
          <Image source={icon} style={styles.icon} />
          <Image source={Images.ic_InfoTokenBlueIcon} style={styles.info} />
        </View>
        {/* On a narrow phone the line breaks before the amount, not within it. */}
        <Text style={styles.shareText}>{`${name} ${written.replaceAll(' ', '\u00a0')}`}</Text>
      </Clickable>
    </Tooltip>
  )
}

/**
 * Tells the driver how the fare is paid. For a total of 20.50 with 20 from the wallet it draws two
 * shares: 20 that is already settled by the wallet, and 0.50 in the rental's own payment mode,
 * which he has to collect.
 */
function Payment({ totalAmount, amountDeductedFromWallet, paymentMode }: FareBreakdown) {
  const mode = toNumber(paymentMode)
  const fromWallet = toNumber(amountDeductedFromWallet)
  // A missing wallet part and one of 0 look the same here: the whole fare is paid in one mode, so
  // its name is enough.
  if (!fromWallet) return <Text style={styles.text}>({PAYMENT_MODE(mode)})</Text>
  return (
    <View style={styles.line}>
      <Share
        icon={PAYMENT_MODE_IMAGE(PAYMENT_WALLET)}
        name={Strings.Wallet}
        amount={fromWallet}
        explanation={Strings.credited_to_wallet}
      />
      <Share
        icon={PAYMENT_MODE_IMAGE(mode)}
        name={PAYMENT_MODE_SHORT(mode)}
        amount={restOf(totalAmount, fromWallet)}
        explanation={Strings.Collect_from_customer}
      />
    </View>
  )
}

/** The end of a rental: the driver collects the money and rates the rider. */
export function RentalRatings({ route }: { route: { params: RouteParams['RentalRatings'] } }) {
  // The trip comes from the route and may lack its id, rider or number. The defaults below keep
  // the hooks and texts working without them.
  const { trip } = route.params
  const { id = '', user, user_id } = trip
  // `fare` and `unread` can both be set: the fare may have loaded while the wallet's part has not.
  const { fare, unread, isAsking, askAgain } = useRentalFare(trip)
  const tip = useTip(id)
  const taxDetailsList = useTaxDetails(id, rentalTripApi.getTaxDetailsList)
  const { giveRating, ...rating } = useRating({
    driver_id: trip.driver_id,
    customerId: user_id,
    // `onAnswer` is passed for success and for failure, so `useRating` hears of a refused rating
    // as well. The values in `given` are spread last and win over the fixed fields.
    send: (given, onAnswer) =>
      tripApi.addRating({ trip_id: id, trip_type: TRIP_TYPE_RENTAL, ...given }, onAnswer, onAnswer),
    goForward: leaveJobEnd,
  })

  // Without a rider's record this is empty, and the description below is shown without his name.
  const rider = user && Strings.formatString(Strings.plsTripRate, fullName(user))
  // The payment is drawn only when nothing is unread. If the wallet's part were unknown, the
  // driver would otherwise be told to collect the whole fare, including what the wallet has
  // already paid. In its place a row names the amount that is still unread and offers to ask
  // again. A rental without a rider's id has nobody to rate, so the panel is left out and the
  // button says that he is done.
  return (
    <TripEndScreen
      title={`${Strings.trip_no}${trip.trip_number ?? ''}`}
      buttonTitle={user_id ? Strings.btnRATERIDER : Strings.btndone}
      isWaiting={isAsking}
      onDone={giveRating}
      money={
        <>
          {!fare && isAsking && <FareToCome />}
          {fare && <FareTotal fare={{ ...fare, taxDetailsList }} />}
          {fare && !unread && <Payment {...fare} />}
          {unread && (
            <UnreadAmount
              label={PAYMENT_MODE(toNumber(trip.payment_mode))}
              unread={unread === 'fare' ? Strings.totalTripAmount : Strings.amountWallet}
              isAsking={isAsking}
              onRetry={askAgain}
            />
          )}
        </>
      }
    >
      <TipLine tip={tip} />
      <Text style={styles.text}>{`${Strings.TripDescription}\n ${rider ?? ''}`}</Text>
      {!!user_id && <RatingPanel {...rating} />}
    </TripEndScreen>
  )
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size8 },
  share: { alignItems: 'center', gap: SizeScale.size4 },
  icon: { width: 32, height: 32 },
  info: { width: 18, height: 18 },
  shareText: { ...textStyle('bold', 18), textAlign: 'center' },
  text: { ...textStyle('medium', 17), textAlign: 'center' },
})
