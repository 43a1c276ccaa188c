import { useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { TripPricing } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { store } from '#/core/store/store'
import { toNumber } from '#/live/fare/fareParts'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CounterView } from '#/ui/CounterView'
import { textStyle } from '#/ui/textStyle'

type Props = {
  /** The estimated fare of the trip with the luggage that was booked. */
  totalFare: number
  minLuggage: number
  vehicleType: Pick<TripPricing, 'max_luggage_capacity'>
  cabType: TripPricing
  onConfirm: (count: number, extraCharge: number) => void
}

const USUAL_CAPACITY = 10

/** Lets the driver add luggage to what the rider has booked, and shows what the trip costs then. */
export function LuggaugeView({ totalFare, minLuggage, vehicleType, cabType, onConfirm }: Props) {
  const [count, setCount] = useState(minLuggage)
  const extraCharge = (count - minLuggage) * toNumber(cabType.pricing?.extra_charge_per_luggage)
  const fare = totalFare + extraCharge
  const second = store.getState().session.secondary_company_currency
    ? ` (${formateAmountByCurrencyExchageRate(fare)})`
    : ''
  return (
    <View style={styles.sheet}>
      <Text role="heading" style={styles.title}>
        {Strings.SelectExtraLuggage}
      </Text>
      <Text style={styles.text}>{Strings.SelectExtraLuggageDescription}</Text>
      <View style={styles.row}>
        <Text style={styles.value}>{Strings.luggage}</Text>
        <CounterView
          minValue={minLuggage}
          maxValue={toNumber(vehicleType.max_luggage_capacity ?? USUAL_CAPACITY)}
          onChange={setCount}
        />
      </View>
      <View style={styles.row}>
        <Text style={styles.text}>{Strings.newEstFare}</Text>
        <Text style={[styles.value, !!extraCharge && styles.raised]}>{formatAmount(fare) + second}</Text>
      </View>
      <Button title={Strings.btnContinue} onPress={() => onConfirm(count, extraCharge)} />
    </View>
  )
}

const styles = StyleSheet.create({
  sheet: { alignSelf: 'stretch', gap: SizeScale.size16, padding: SizeScale.size24 },
  title: textStyle('semibold', 20),
  text: textStyle('regular', 15, Colors.BlackColor700),
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: SizeScale.size12 },
  value: { ...textStyle('medium', 18), flexShrink: 1 },
  raised: textStyle('bold', 18, Colors.GreenColor800),
})
