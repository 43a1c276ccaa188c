/*
 * Draws the middle of the fare breakdown, in one of two layouts, and the mark for a raised fare.
 * Both layouts take the same fare record and share the blocks for other charges and discounts, but
 * they differ in their rows and in their order. The kind of row decides what happens to an empty
 * amount: FareRow shows it anyway, RowIfGiven drops it only if missing, and RowIfAny also drops 0.
 */
import { StyleSheet, Text } from 'react-native'
import { useSelector } from 'react-redux'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { Colors } from '#/config/look/Colors'
import type { State } from '#/core/store/store'
import { ChargeBlock } from '#/jobs/Fare/ChargeBlock'
import { FareRow, RowIfAny, RowIfGiven, TaxRows } from '#/jobs/Fare/FareRow'
import { toNumber } from '#/live/fare/fareParts'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'

type Props = { fare: FareBreakdown }

/**
 * The given sum decides whether the block shows. Charges whose sum is 0 or missing stay hidden.
 */
const OtherExtraCharges = ({ fare }: Props) => (
  <ChargeBlock
    title={Strings.otherExtraCharges}
    charges={fare.otherExtraChargesArray}
    amount={fare.otherExtraChargesAmount}
  />
)

/**
 * The amounts go in as positive numbers. The minus sign that the reader sees belongs to the
 * labels.
 */
const Discounts = ({ fare }: Props) => (
  <>
    <FareRow label={Strings.discount} amount={fare.discount} />
    <RowIfAny label={Strings.additional_discount} amount={fare.addition_discount_amount} />
  </>
)

/** The parts of a price that the application or the company has worked out. */
export function CalculatedFare({ fare }: Props) {
  // A text that comes with the fare replaces the standard label, and an empty one falls back to
  // it. The trip fare is the given trip_fare, not a sum of the rows above it.
  return (
    <>
      <FareRow label={fare.minimumFareText || Strings.minimumFare} amount={fare.minFare} />
      <FareRow label={Strings.baseFare} amount={fare.baseFare} />
      <FareRow label={fare.distanceFareText || Strings.distanceFare} amount={fare.distanceFare} />
      <FareRow label={fare.timeFareText || Strings.timeFare} amount={fare.timeFare} />
      <RowIfGiven label={Strings.waitingTimeCharge} amount={fare.waitingTimeCharge} />
      <RowIfAny label={Strings.helperCharge} amount={fare.helperCharge} />
      <FareRow label={Strings.extraCharges} amount={fare.extraCharges} />
      {toNumber(fare.surgeFlatPrice) > 0 && (
        <FareRow label={fare.surgeFareText || Strings.extraSurgePrice} amount={fare.surgeFlatPrice} />
      )}
      <OtherExtraCharges fare={fare} />
      <FareRow bold label={Strings.tripFare} amount={fare.trip_fare} />
      <RowIfGiven label={Strings.tolls} amount={fare.tolls} />
      <FareRow label={Strings.tax} amount={fare.tax} />
      <TaxRows taxes={fare.taxDetailsList} />
      <Discounts fare={fare} />
    </>
  )
}

/** The parts of a price that the driver has read off his meter and typed. */
export function MeterFare({ fare }: Props) {
  // Without a company configuration the comparison is false, and the booking fee row is left out.
  const hasBookingFee = useSelector(
    ({ session }: State) => session.company_config?.trip_config.booking_fee === 'Y',
  )
  // Here the extra charges follow the trip fare, whereas CalculatedFare puts them before it. A
  // change to the order of one layout does not carry over to the other.
  return (
    <>
      <FareRow label={Strings.baseFare} amount={fare.baseFare} />
      <RowIfGiven label={Strings.waitingTimeCharge} amount={fare.waitingTimeCharge} />
      {hasBookingFee && <FareRow label={Strings.bookingFee} amount={fare.booking_fee} />}
      <OtherExtraCharges fare={fare} />
      <FareRow bold label={Strings.tripFare} amount={fare.trip_fare} />
      <FareRow label={Strings.extraCharges} amount={fare.extraCharges} />
      <RowIfGiven label={Strings.tolls} amount={fare.tolls} />
      <FareRow label={Strings.tax} amount={fare.tax} />
      <Discounts fare={fare} />
    </>
  )
}

/** Tells that the fare was raised because of high demand. */
export function SurgeMark({ fare }: Props) {
  // Either sign is enough: a multiplier above 1 or a flat price above 0. Fares from breakdownOf
  // have a multiplier of 0 or 1, so for them the flat price decides.
  if (toNumber(fare.surgeMultiplier) <= 1 && toNumber(fare.surgeFlatPrice) <= 0) return null
  return <Text style={styles.surge}>{Strings.surgeApplied}</Text>
}

const styles = StyleSheet.create({
  surge: textStyle('semibold', 16, Colors.RedColor900),
})
