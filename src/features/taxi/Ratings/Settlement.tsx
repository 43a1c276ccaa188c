import { Pressable, StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { PAYMENT_MODE_RATING } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { State } from '#/core/store/store'
import { restOf } from '#/jobs/TripEnd/restOf'
import { toNumber } from '#/live/fare/fareParts'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { Spinner } from '#/ui/Spinner'
import { textStyle } from '#/ui/textStyle'
import type { SettledFare } from './useTripFare'

/** Invisible, but as high as a line of text. */
const BLANK = '\u00a0'

type Line = { label: string; amount: Numeric | undefined }

/** The amount that the driver must know before the rider leaves, large enough to read at arm's length. */
const Headline = ({ label, amount }: Line) => (
  <View role="listitem" style={styles.headline}>
    <Text style={styles.headlineLabel}>{label}</Text>
    <Text style={styles.headlineAmount}>{formatAmount(amount)}</Text>
  </View>
)

/** Shows who pays how much: the wallet and the rider, or the rider alone. */
function Payment({ fare, paymentMode }: { fare: SettledFare; paymentMode: Numeric | undefined }) {
  const { trip_final_amount, amountDeductedFromWallet } = fare
  // As long as the wallet's part is not known, the rider's part is not known, either.
  if (amountDeductedFromWallet === undefined) return null
  if (!amountDeductedFromWallet) {
    return <Headline label={PAYMENT_MODE_RATING(toNumber(paymentMode))} amount={trip_final_amount} />
  }
  const amountToPay = restOf(trip_final_amount, amountDeductedFromWallet)
  if (!amountToPay) return <Headline label={Strings.amountWallet} amount={amountDeductedFromWallet} />
  return (
    <>
      <View role="listitem" style={styles.row}>
        <Text style={styles.label}>{Strings.amountWallet}</Text>
        <Text style={styles.amount}>{formatAmount(amountDeductedFromWallet)}</Text>
      </View>
      <Headline label={Strings.amountCashCollect} amount={amountToPay} />
    </>
  )
}

/** Keeps the space for the amounts, so that nothing below moves when they arrive. */
export const SettlementToCome = () => (
  <View aria-busy style={[styles.card, styles.lines]}>
    <View style={styles.headline}>
      <Text style={styles.headlineLabel}>{BLANK}</Text>
      <Text style={styles.headlineAmount}>{BLANK}</Text>
    </View>
    <View style={styles.row}>
      <Text style={styles.amount}>{BLANK}</Text>
      <View style={styles.info} />
    </View>
    <View style={styles.spinner}>
      <Spinner size="large" color={Colors.PrimaryColor500} />
    </View>
  </View>
)

type Props = { fare: SettledFare; paymentMode: Numeric | undefined; onOpenBreakdown: () => void }

/** The trip's fare and who pays it. A tap anywhere opens the breakdown. */
export function Settlement({ fare, paymentMode, onOpenBreakdown }: Props) {
  const hasSecondCurrency = useSelector(({ session }: State) => !!session.secondary_company_currency)
  return (
    // Only for taps: for a screen reader the button inside has the name.
    <Pressable tabIndex={-1} style={styles.card} onPress={onOpenBreakdown}>
      <View role="list" aria-label={Strings.FareCash} style={styles.lines}>
        <Payment fare={fare} paymentMode={paymentMode} />
        <View role="listitem" style={styles.row}>
          <Text style={styles.label}>{Strings.totalTripAmount}</Text>
          <View style={styles.total}>
            <Text style={styles.amount}>{formatAmount(fare.trip_final_amount)}</Text>
            {hasSecondCurrency && (
              <Text style={styles.second}>{formateAmountByCurrencyExchageRate(fare.trip_final_amount)}</Text>
            )}
          </View>
          <ImageButton
            aria-label={Strings.FareBreakdown}
            source={Images.ic_InfoTokenBlueIcon}
            style={styles.info}
            containerStyle={styles.infoTouch}
            onPress={onOpenBreakdown}
          />
        </View>
      </View>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  card: {
    padding: SizeScale.size16,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.BlackColor100,
  },
  spinner: { position: 'absolute', inset: 0, alignItems: 'center', justifyContent: 'center' },
  lines: { gap: SizeScale.size12 },
  headline: { alignItems: 'center' },
  headlineLabel: {
    color: Colors.BlackColor800,
    fontFamily: Fonts.name.semibold,
    fontSize: Fonts.size._18px,
    textAlign: 'center',
  },
  headlineAmount: {
    color: Colors.Defaultblack,
    fontFamily: Fonts.name.bold,
    fontSize: SizeScale.size40,
    textAlign: 'center',
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size8 },
  label: {
    flex: 1,
    ...textStyle('regular', 16, Colors.BlackColor700),
  },
  total: { alignItems: 'flex-end' },
  amount: { color: Colors.BlackColor900, fontFamily: Fonts.name.semibold, fontSize: Fonts.size._17px },
  second: { color: Colors.BlackColor700, fontFamily: Fonts.name.regular, fontSize: Fonts.size._14px },
  info: { width: 24, height: 24 },
  // The touchable area is larger than the icon.
  infoTouch: { padding: 10, margin: -10 },
})
