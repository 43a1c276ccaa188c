/*
 * Shows a field for a toll whose text the parent holds: typing goes up through `onChange` and
 * comes back as `amount`. Add first opens the confirmation of `confirmAmount`, and only a yes
 * there closes this dialog and reports the toll.
 */
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { confirmAmount } from './confirmAmount'

type Props = {
  visible: boolean
  amount: string
  onChange: (amount: string) => void
  onAdd: () => void
  onClose: () => void
}

/** Asks the driver for a toll that he has paid on the way. */
export function TollDialog({ visible, amount, onChange, onAdd, onClose }: Props) {
  // `onClose` also serves the Cancel button, so it runs with and without a toll; only `onAdd`
  // tells the parent that one was confirmed.
  const addConfirmed = () => {
    onClose()
    onAdd()
  }
  return (
    <AlertDialog
      visible={visible}
      title={Strings.AddTollTitle}
      cancelable={false}
      negativeButton={{ title: Strings.btnCANCEL, onPress: onClose }}
      positiveButton={{
        title: Strings.Add,
        onPress: () => confirmAmount(Strings.confirm_tolls_fare, amount, addConfirmed),
      }}
    >
      <CustomTextInput
        disabledFloating
        label={Strings.AddTollTitle}
        inputType="numeric"
        maxLength={10}
        value={amount}
        onChangeText={onChange}
      />
    </AlertDialog>
  )
}
