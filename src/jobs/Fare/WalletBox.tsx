/*
 * Splits a total into the share taken from the wallet and the remainder. The total comes from the
 * caller with its discount already settled, so none is deducted here.
 */
import { StyleSheet, Text, View } from 'react-native'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { restOf } from '#/jobs/TripEnd/restOf'
import { toNumber } from '#/live/fare/fareParts'
import { getPaymentModeText } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'
import { FareRow } from './FareRow'

type Props = { total: number; fare: Pick<FareBreakdown, 'amountDeductedFromWallet' | 'paymentMode'> }

/** What the customer's wallet has paid, and how the rest was paid. Nothing shows if the wallet has paid nothing. */
export function WalletBox({ total, fare: { amountDeductedFromWallet: fromWallet, paymentMode } }: Props) {
  // Stops before the box is drawn, so that no empty frame with a title remains.
  if (!toNumber(fromWallet)) return null
  // For a total of 100 and 30 from the wallet the rest is 70, which gets a row named after the
  // payment mode. If the wallet has paid all 100, the rest is 0 and that row is left out.
  const rest = restOf(total, fromWallet)
  return (
    <View style={styles.box}>
      <Text style={styles.title}>{Strings.PaymentReceived}</Text>
      <FareRow label={Strings.credited_to_wallet} amount={fromWallet} />
      {rest > 0 && (
        <FareRow
          label={`${getPaymentModeText(toNumber(paymentMode))} ${Strings.AmountPlaceholder}`}
          amount={rest}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    padding: SizeScale.size16,
    gap: SizeScale.size12,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.BlackColor100,
  },
  title: textStyle('bold', 17),
})
