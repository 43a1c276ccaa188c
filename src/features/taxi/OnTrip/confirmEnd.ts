import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/AlertDialog'

/** A trip that was ended by mistake cannot be taken up again. */
export function confirmEnd(onConfirm: () => void): void {
  AlertDialog.show({
    title: Strings.EndTrip,
    message: Strings.EndTripConfirmMsg,
    positiveButton: {
      title: Strings.yes,
      onPress() {
        AlertDialog.hide()
        onConfirm()
      },
    },
    negativeButton: { title: Strings.no, onPress: () => AlertDialog.hide() },
  })
}
