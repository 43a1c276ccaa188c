/*
 * Draws one centred line with the amount of a tip and the way it was paid, or nothing at all.
 */
import { StyleSheet, Text } from 'react-native'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import type { Tip } from '#/core/records/job'
import { toNumber } from '#/live/fare/fareParts'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'

export function TipLine({ tip }: { tip: Tip | undefined }) {
  // An amount of 0 draws nothing, so the caller can pass the tip without checking it first.
  if (!toNumber(tip?.amount)) return null
  // Each mode that is not cash is shown as online.
  const way = toNumber(tip?.payment_mode) === PAYMENT_CASH ? Strings.Cash : Strings.Online
  return <Text style={styles.tip}>{`${Strings.gotTip} ${formatAmount(tip?.amount)} (${way})`}</Text>
}

const styles = StyleSheet.create({
  tip: {
    color: Colors.GreenColor800,
    fontFamily: Fonts.name.semibold,
    fontSize: Fonts.size._16px,
    textAlign: 'center',
  },
})
