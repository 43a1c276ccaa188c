import { StyleSheet, Text } from 'react-native'
import type { Charge, Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { toNumber } from '#/live/fare/fareParts'
import { textStyle } from '#/ui/textStyle'
import { FareRow } from './FareRow'

type Props = { title: string; charges: readonly Charge[] | undefined; amount: Numeric | undefined }

/** Charges of one kind with their sum. Nothing shows if the sum is 0. */
export function ChargeBlock({ title, charges = [], amount }: Props) {
  if (!toNumber(amount)) return null
  return (
    <>
      <Text style={styles.title}>{title}</Text>
      {charges.map((charge, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a charge has no id
        <FareRow key={index} isPart label={charge.title} amount={charge.value} />
      ))}
      <FareRow amount={amount} />
    </>
  )
}

const styles = StyleSheet.create({
  title: textStyle('regular', 16, Colors.BlackColor700),
})
