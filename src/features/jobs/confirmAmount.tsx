/*
 * Opens a dialog that repeats a typed amount and goes on only after the driver agrees. The amount
 * stays the string that was entered and is formatted just for display; the caller's callback gets
 * no argument and must hold the value itself.
 */
import { StyleSheet, Text } from 'react-native'
import { store } from '#/app/store/store'
import { Colors } from '#/config/Colors'
import { Fonts } from '#/config/Fonts'
import { Utils } from '#/resources/Utils'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/AlertDialog'

function EnteredAmount({ amount }: { amount: string }) {
  // Read straight from the store without a subscription, so a change of currency does not redraw
  // an open dialog.
  const hasSecondCurrency = !!store.getState().session.secondary_company_currency
  return (
    <Text style={styles.text}>
      {Strings.you_entered}{' '}
      <Text style={styles.amount}>
        {Utils.formatAmount(amount)}
        {hasSecondCurrency && ` ( ${Utils.formateAmountByCurrencyExchageRate(amount)} ) `}
      </Text>
    </Text>
  )
}

/** Shows the driver once more what he has typed, before anybody is charged. */
export function confirmAmount(title: string, amount: string, onConfirm: () => void): void {
  AlertDialog.show({
    title,
    extraView: <EnteredAmount amount={amount} />,
    positiveButton: {
      title: Strings.btnOkay,
      // The dialog is hidden before the callback runs, so that a dialog opened by `onConfirm` is
      // not closed by this `hide`. Cancel hides it without calling back.
      onPress() {
        AlertDialog.hide()
        onConfirm()
      },
    },
    negativeButton: { title: Strings.btnCANCEL, onPress: () => AlertDialog.hide() },
  })
}

const styles = StyleSheet.create({
  text: { color: Colors.BlackColor900, fontFamily: Fonts.name.regular, fontSize: Fonts.size._19px },
  amount: { fontFamily: Fonts.name.bold },
})
