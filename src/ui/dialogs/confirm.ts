import { Strings } from '#/strings/Strings'
import { AlertDialog } from './AlertDialog'
import { BottomAlertDialog } from './BottomAlertDialog'
import type { DialogOptions } from './useDialog'

type Question = Omit<DialogOptions, 'positiveButton' | 'negativeButton'> & {
  /** The buttons' titles, where they are not "Yes" and "No". */
  yes?: string
  no?: string
  onYes: () => void
  onNo?: () => void
  /** Asks in the sheet at the foot of the screen, not in its middle. */
  atBottom?: boolean
  /** The question ends something for good: "No" takes the prominent place. */
  favoursNo?: boolean
}

/**
 * Asks a yes/no question, and closes the dialog before it acts on the answer. Neither handler is called when the question
 * goes with its screen. Returns the function that takes it back.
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
