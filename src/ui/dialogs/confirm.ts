import { Strings } from '#/strings/Strings'
import { AlertDialog } from './AlertDialog'
import { BottomAlertDialog } from './BottomAlertDialog'
import type { DialogOptions } from './useDialog'

type Content = Omit<DialogOptions, 'positiveButton' | 'negativeButton'>

/** Tells the driver something that he has to confirm. */
export const inform = (content: Content): (() => void) =>
  AlertDialog.show({
    ...content,
    positiveButton: { title: Strings.btnOkay, onPress: () => AlertDialog.hide() },
  })

type Question = Content & {
  /** The titles of the buttons, if they are not "Yes" and "No". */
  yes?: string
  no?: string
  onYes: () => void
  onNo?: () => void
  /** Shows the question at the bottom of the screen and not in the middle. */
  atBottom?: boolean
  /**
   * For a question whose "Yes" cannot be undone: "No" becomes the prominent button. Do not combine it with `atBottom`,
   * because "No" is the prominent button there anyway, and this would swap them.
   */
  favoursNo?: boolean
}

/**
 * Asks the driver a yes/no question. The dialog is closed before the handler is called. If the screen closes and the
 * question with it, no handler is called. Returns a function that withdraws the question.
 */
export function confirm({
  yes = Strings.yes,
  no = Strings.no,
  onYes,
  onNo,
  atBottom,
  favoursNo,
  ...content
}: Question): () => void {
  const button = (title: string, act?: () => void) => ({
    title,
    onPress() {
      close()
      act?.()
    },
  })
  const [agree, refuse] = [button(yes, onYes), button(no, onNo)]
  const dialog = atBottom ? BottomAlertDialog : AlertDialog
  const close = dialog.show({
    ...content,
    positiveButton: favoursNo ? refuse : agree,
    negativeButton: favoursNo ? agree : refuse,
  })
  return close
}
