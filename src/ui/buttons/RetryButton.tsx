import { use, useLayoutEffect, useRef } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'
import { CoverContext } from '#/platform/cover'
import { keepFree } from '#/platform/NoticeArea'
import { Strings } from '#/strings/Strings'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { Button } from './Button'

type Props = {
  /** Whether it is being tried again already. */
  isBusy?: boolean
  style?: StyleProp<ViewStyle>
  onRetry: () => void
}

/** Tries again what has failed. The message about the failure does not cover it, and goes when the driver presses. */
export function RetryButton({ isBusy, style, onRetry }: Props) {
  const place = useRef<View>(null)
  const isCovered = use(CoverContext)
  useLayoutEffect(() => (isCovered ? undefined : keepFree(place.current)), [isCovered])

  function retry(): void {
    Snackbar.hide()
    onRetry()
  }
  return (
    <View ref={place}>
      <Button title={Strings.retry} loading={isBusy} style={style} onPress={retry} />
    </View>
  )
}
