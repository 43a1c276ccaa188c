import type { StyleProp, ViewStyle } from 'react-native'
import { Strings } from '#/strings/Strings'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { Button } from './Button'

type Props = {
  /** Whether it is being tried again already. */
  isBusy?: boolean
  style?: StyleProp<ViewStyle>
  onRetry: () => void
}

/** Tries again what has failed. The message about the failure goes when the driver presses. */
export function RetryButton({ isBusy, style, onRetry }: Props) {
  function retry(): void {
    Snackbar.hide()
    onRetry()
  }
  return <Button title={Strings.retry} loading={isBusy} style={style} onPress={retry} />
}
