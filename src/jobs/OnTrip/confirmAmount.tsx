/*
 * Puts a typed amount before the driver in a confirmation dialog, shared by the meter fare and the
 * tolls. The amount is formatted for display only: `onConfirm` gets no argument, so the caller
 * must keep the text itself.
 */
import { StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { store } from '#/core/store/store'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'

function EnteredAmount({ amount }: { amount: string }) {
  // Read once per render without subscribing, so a later change in the store does not redraw an
  // open dialog.
  const hasSecondCurrency = !!store.getState().session.secondary_company_currency
  return (
    <Text style={styles.text}>
      {Strings.you_entered}{' '}
      <Text style={styles.amount}>
        {formatAmount(amount)}
        {hasSecondCurrency && ` ( ${formateAmountByCurrencyExchageRate(amount)} ) `}
      </Text>
    </Text>
  )
}

/** Shows the driver the amount that he has typed and asks him to confirm it, before the customer is charged. */
export function confirmAmount(
  title: string,
  amount: string,
  onConfirm: () => void,
  onClosed?: () => void,
): void {
  // `onClosed` may be left out; the meter fare passes it to show its own dialog again, which it
  // hides meanwhile.
  confirm({
    title,
    onClosed,
    extraView: <EnteredAmount amount={amount} />,
    yes: Strings.btnOkay,
    no: Strings.btnCANCEL,
    onYes: onConfirm,
  })
}

const styles = StyleSheet.create({
  text: { color: Colors.BlackColor900, fontFamily: Fonts.name.regular, fontSize: Fonts.size._19px },
  amount: { fontFamily: Fonts.name.bold },
})
