import { type ReactNode, useEffect, useState } from 'react'
import { type InstanceRef, useInstance } from './appWide'
import { type Cover, createLayer } from './createLayer'

type DialogButton = {
  title?: string
  onPress?: () => void
  /** Only works in the bottom dialog. */
  disabled?: boolean
}

/** The content of a dialog that is shown with `show`. */
export type DialogOptions = Cover & {
  title?: string
  message?: string
  /** The button at the end of the row. It is the prominent one, except in the bottom dialog. */
  positiveButton?: DialogButton
  negativeButton?: DialogButton
  /** The driver can close the dialog with the back button or a touch outside. */
  cancelable?: boolean
  extraView?: ReactNode
}

/** The props of a dialog that is part of a screen and is opened with `visible`. */
export type DialogProps = Omit<DialogOptions, 'extraView' | keyof Cover> &
  InstanceRef<[DialogOptions]> & {
    visible?: boolean
    children?: ReactNode
    /** Called after each touch outside and each press on the back button, also if the dialog is not cancelable. */
    onTouchOutside?: () => void
    onDismiss?: () => void
  }

const isSameQuestion = (one: DialogOptions, other: DialogOptions): boolean =>
  !one.extraView && !other.extraView && one.title === other.title && one.message === other.message

/** The state of a dialog. It is set by the props, or by `show` and `hide`, which take precedence. */
export function useDialog(
  { visible = false, children, onTouchOutside, onRef, ...props }: DialogProps,
  { keepsContent = false } = {},
) {
  const [shown, setShown] = useState<{ visible?: boolean; content?: DialogOptions }>({})
  const [layer] = useState(() =>
    createLayer<DialogOptions>(
      next =>
        setShown(({ content }) => ({ visible: !!next, content: next && !keepsContent ? next : content })),
      isSameQuestion,
    ),
  )
  useEffect(() => layer.follow(), [layer])
  const instance = useInstance<[DialogOptions]>(
    () => ({
      showDialog: layer.lay,
      hideDialog() {
        // Also closes a dialog that a screen has opened with `visible`.
        setShown(({ content }) => ({ visible: false, content }))
        layer.hide()
      },
    }),
    onRef,
  )

  // When `visible` changes, forget that the driver has closed the dialog, so that the screen can open it again.
  const [wasAsked, setWasAsked] = useState(visible)
  if (visible !== wasAsked) {
    setWasAsked(visible)
    setShown({})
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
