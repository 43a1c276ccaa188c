import { type ReactNode, useState } from 'react'
import { type InstanceRef, useInstance } from './appWide'

type DialogButton = {
  title?: string
  /** The dialog stays open: the handler closes it. */
  onPress?: () => void
  /** In the bottom dialog, for its positive button. */
  disabled?: boolean
}

/** One dialog as code describes it to the app-wide instance. */
export type DialogOptions = {
  title?: string
  message?: string
  positiveButton?: DialogButton
  negativeButton?: DialogButton
  /** Back and a touch outside close the dialog. */
  cancelable?: boolean
  extraView?: ReactNode
  /** Hears once that this dialog is gone, whoever has hidden it or put another in its place. */
  onClosed?: () => void
}

/** The same for a dialog that a screen places itself and opens with `visible`. */
export type DialogProps = Omit<DialogOptions, 'extraView'> &
  InstanceRef<[DialogOptions]> & {
    visible?: boolean
    children?: ReactNode
    /** Called for each touch outside and each back press, also when the dialog is not cancelable. */
    onTouchOutside?: () => void
    onDismiss?: () => void
  }

/** What a dialog draws: its props, overlaid by what was shown or hidden by code. */
export function useDialog(
  { visible = false, children, onTouchOutside, onRef, ...props }: DialogProps,
  { keepsContent = false } = {},
) {
  const [shown, setShown] = useState<{ visible?: boolean; content?: DialogOptions }>({})
  const instance = useInstance<[DialogOptions]>(() => {
    let open: DialogOptions | undefined
    function changeTo(next?: DialogOptions): void {
      const closed = open
      open = next
      closed?.onClosed?.()
    }
    return {
      showDialog(content) {
        setShown({ visible: true, content: keepsContent ? undefined : content })
        changeTo(content)
      },
      hideDialog() {
        setShown(({ content }) => ({ visible: false, content }))
        changeTo()
      },
    }
  }, onRef)

  // A host that asks again after the driver closed the dialog gets it again.
  const [wasAsked, setWasAsked] = useState(visible)
  if (visible !== wasAsked) {
    setWasAsked(visible)
    if (visible) setShown(({ content }) => ({ content }))
  }

  const content: DialogOptions = shown.content ?? { ...props, extraView: children }
  return {
    ...content,
    visible: shown.visible ?? visible,
    hide: instance.hideDialog,
    touchOutside() {
      if (content.cancelable) instance.hideDialog()
      onTouchOutside?.()
    },
  }
}
