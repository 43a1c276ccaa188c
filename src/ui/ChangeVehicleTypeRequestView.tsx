/*
 * Draws a panel with a message, the requested change beside its new fare, and a button to
 * withdraw. It keeps no state: the content comes in through props, and a press goes back to the
 * caller. From the store it reads only whether to show the fare a second time, in another
 * currency.
 */
import { StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import type { State } from '#/core/store/store'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Button } from './buttons/Button'

type Props = {
  message: string
  /** The label above `title`, which is the requested vehicle type or luggage. */
  titleLabel: string
  title: string | number
  /** The new estimate, in the company's currency. */
  fare: number | string
  /**
   * Runs on a press of the button. The panel does not hide itself, so the caller has to take it
   * away.
   */
  onCancelRequestClicked: () => void
}

/** Shows while the rider is being asked to agree to another vehicle type or more luggage. */
export function ChangeVehicleTypeRequestView({
  message,
  titleLabel,
  title,
  fare,
  onCancelRequestClicked,
}: Props) {
  // The selector gives a plain boolean, so other changes in the session do not redraw the panel.
  const hasSecondCurrency = useSelector(({ session }: State) => !!session.secondary_company_currency)
  return (
    <View style={styles.panel}>
      <Text style={styles.message}>{message}</Text>
      <View style={styles.columns}>
        <View style={styles.column}>
          <Text style={styles.label}>{titleLabel}</Text>
          <Text style={styles.value}>{title}</Text>
        </View>
        <View style={[styles.column, styles.end]}>
          <Text style={styles.label}>{Strings.newEstFare}</Text>
          <Text style={styles.value}>{formatAmount(fare)}</Text>
          {hasSecondCurrency && <Text style={styles.label}>{formateAmountByCurrencyExchageRate(fare)}</Text>}
        </View>
      </View>
      <Button title={Strings.CancelRequest} onPress={onCancelRequestClicked} />
    </View>
  )
}

/**
 * React Native views do not shrink by default. Without `flexShrink` on `column`, a long vehicle
 * type would push the fare out of the row instead of wrapping.
 */
const styles = StyleSheet.create({
  panel: { alignSelf: 'stretch', padding: SizeScale.size24, gap: SizeScale.size24 },
  message: {
    color: Colors.Defaultblack,
    fontFamily: Fonts.name.semibold,
    fontSize: Fonts.size._18px,
    textAlign: 'center',
  },
  columns: { flexDirection: 'row', justifyContent: 'space-between', gap: SizeScale.size16 },
  column: { flexShrink: 1, gap: SizeScale.size4 },
  end: { alignItems: 'flex-end' },
  label: { color: Colors.BlackColor600, fontFamily: Fonts.name.regular, fontSize: Fonts.size._14px },
  value: { color: Colors.Defaultblack, fontFamily: Fonts.name.semibold, fontSize: Fonts.size._18px },
})
