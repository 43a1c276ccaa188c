import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { PRICE_CALCULATION_TYPE_MANUAL } from '#/config/codes/Constants'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { Charge, Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { ChargeBlock } from '#/jobs/Fare/ChargeBlock'
import { FareRow, RowIfAny, RowIfGiven, TaxRows } from '#/jobs/Fare/FareRow'
import { WalletBox } from '#/jobs/Fare/WalletBox'
import { toNumber } from '#/live/fare/fareParts'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'
import { SecondAmount, Section } from './PastJob'

type Amount = Numeric | undefined

type Props = Pick<FareBreakdown, 'taxDetailsList' | 'amountDeductedFromWallet' | 'paymentMode'> & {
  priceType: Amount
  total: Amount
  /** The fare before tax, tolls and discount. If it is missing or 0, it is worked out from the total. */
  gross?: Amount
  /** Shown only for a fare that was read off the meter, like the extra charges. */
  bookingFee: Amount
  hidesBookingFee?: boolean
  extraCharges: Amount
  tax: Amount
  /** If it is missing, there is no row for tolls. */
  tolls: Amount
  discount: Amount
  /** The amount in the row of the discount, if that is only a part of the whole discount. */
  shownDiscount?: Amount
  additionalDiscount?: Amount
  /** The rows of which a calculated fare is made up. A fare that was read off the meter shows none of them. */
  children: ReactNode
}

/** The rows of a fare that depends on distance and time. */
export const MeasuredRows = (
  fare: { [Part in 'minimum_fare' | 'base_fare' | 'distance_fare' | 'time_fare']?: Numeric },
) => (
  <>
    <FareRow label={Strings.minimumFare} amount={fare.minimum_fare} />
    <FareRow label={Strings.baseFare} amount={fare.base_fare} />
    <FareRow label={Strings.distanceFare} amount={fare.distance_fare} />
    <FareRow label={Strings.timeFare} amount={fare.time_fare} />
  </>
)

export const OtherCharges = ({ charges }: { charges: readonly Charge[] }) => (
  <ChargeBlock
    title={Strings.otherExtraCharges}
    charges={charges}
    amount={charges.reduce((sum, { value }) => sum + toNumber(value), 0)}
  />
)

/** Shows how the total of a past job was worked out, and how it was paid. */
export function Receipt({ children, ...fare }: Props) {
  const { total, tax, tolls, discount, shownDiscount = discount } = fare
  const tripFare =
    toNumber(fare.gross) || toNumber(total) - toNumber(tax) - toNumber(tolls) + toNumber(discount)
  return (
    <Section title={Strings.ReceiptTitle}>
      <View role="list" style={styles.rows}>
        {toNumber(fare.priceType) === PRICE_CALCULATION_TYPE_MANUAL ? (
          <>
            <FareRow label={Strings.tripFare} amount={tripFare} />
            {!fare.hidesBookingFee && <FareRow label={Strings.bookingFee} amount={fare.bookingFee} />}
            <FareRow label={Strings.extraCharges} amount={fare.extraCharges} />
          </>
        ) : (
          <>
            {children}
            <FareRow bold label={Strings.tripFare} amount={tripFare} />
          </>
        )}
        <FareRow label={Strings.tax} amount={tax} />
        <TaxRows taxes={fare.taxDetailsList} />
        <RowIfGiven label={Strings.tolls} amount={tolls} />
        <FareRow label={Strings.discount} amount={shownDiscount} />
        <RowIfAny label={Strings.additional_discount} amount={fare.additionalDiscount} />
        <View style={styles.line} />
        <FareRow bold label={Strings.Yourpayment} amount={total}>
          <SecondAmount amount={total} />
        </FareRow>
        <WalletBox total={toNumber(total)} fare={fare} />
      </View>
      <Text style={styles.note}>{Strings.DetailInfo}</Text>
    </Section>
  )
}

const styles = StyleSheet.create({
  rows: { gap: SizeScale.size12 },
  line: { height: 1, backgroundColor: Colors.BlackColor300 },
  note: textStyle('regular', 13, Colors.BlackColor700),
})
