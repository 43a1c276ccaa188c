import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'

/** A trip that was ended by mistake cannot be taken up again. */
export function confirmEnd(onConfirm: () => void): void {
  confirm({
    title: Strings.EndTrip,
    message: Strings.EndTripConfirmMsg,
    onYes: onConfirm,
  })
}
