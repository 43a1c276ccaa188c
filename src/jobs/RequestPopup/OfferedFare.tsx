/*
 * Shows the fare of an offered job in one row, with the way of payment beside the label and, if
 * the session has a second currency, the converted amount below. The main amount is formatted once
 * and goes both to the announcement and to the row. The payment text stands only in the visible
 * label.
 */
import { StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import type { Id } from '#/base/ids'
import { PAYMENT_MODE, PAYMENT_MODE_SHORT } from '#/config/codes/Constants'
import { isWallet } from '#/config/codes/paymentCodes'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import type { State } from '#/core/store/store'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Announcement } from '#/ui/Announcement'

type Props = {
  fare?: Numeric
  mode?: Numeric
  /** The wallet that pays a part of the fare. */
  walletId?: Id
  /**
   * Leaves out the converted amount even if the session has a second currency, as the reminder
   * does.
   */
  hidesSecondCurrency?: boolean
}

// Formatting the first amount takes long. It is done as this file loads, so that no request has to wait for it.
formatAmount(1)

function modeText(mode: Numeric | undefined, walletId: Props['walletId']): string {
  // A missing mode becomes NaN and an empty one 0, so both leave the label without brackets, as
  // does a mode of 0.
  if (!Number(mode)) return ''
  if (!isWallet(walletId)) return ` (${PAYMENT_MODE(Number(mode))})`
  // The short name makes room for the wallet, which is named after it with a plus sign.
  return ` (${PAYMENT_MODE_SHORT(Number(mode))}+${Strings.Wallet})`
}

/** The estimated fare of a requested job, and how it is paid. */
export function OfferedFare({ fare, mode, walletId, hidesSecondCurrency }: Props) {
  // Selects a boolean, so a change elsewhere in the session does not draw the row again.
  const hasSecondCurrency = useSelector(({ session }: State) => !!session.secondary_company_currency)
  const amount = formatAmount(fare)
  return (
    <View style={styles.row}>
      <Announcement text={`${Strings.FareCash} ${amount}`} />
      <Text style={styles.label}>
        {Strings.FareCash}
        {modeText(mode, walletId)}
      </Text>
      <View style={styles.amounts}>
        <Text style={styles.fare}>{amount}</Text>
        {hasSecondCurrency && !hidesSecondCurrency && (
          <Text style={styles.label}>{formateAmountByCurrencyExchageRate(fare)}</Text>
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: SizeScale.size12 },
  label: {
    flexShrink: 1,
    color: Colors.BlackColor700,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._16px,
  },
  amounts: { alignItems: 'flex-end' },
  fare: { color: Colors.Defaultblack, fontFamily: Fonts.name.bold, fontSize: Fonts.size._28px },
})
