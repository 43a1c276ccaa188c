import { type ReactNode, useEffect, useState } from 'react'
import { type InstanceRef, useInstance } from './appWide'
import { type Cover, createLayer } from './createLayer'

type DialogButton = {
  title?: string
  onPress?: () => void
  /** Only the bottom dialog heeds this. */
  disabled?: boolean
}

/** What code outside the components says of a dialog when it shows one. */
export type DialogOptions = Cover & {
  title?: string
  message?: string
  /** Where the driver is led; it stands at the end of the row. */
  positiveButton?: DialogButton
  negativeButton?: DialogButton
  /** Back and a touch outside close the dialog. */
  cancelable?: boolean
  extraView?: ReactNode
}

/** The same for a dialog that a screen places itself and opens with `visible`. */
export type DialogProps = Omit<DialogOptions, 'extraView' | keyof Cover> &
  InstanceRef<[DialogOptions]> & {
    visible?: boolean
    children?: ReactNode
    /** Called for each touch outside and each back press, also when the dialog is not cancelable. */
    onTouchOutside?: () => void
    onDismiss?: () => void
  }

const isSameQuestion = (one: DialogOptions, other: DialogOptions): boolean =>
  !one.extraView && !other.extraView && one.title === other.title && one.message === other.message

/** What a dialog draws: its props, overlaid by what was shown or hidden by code. */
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
        // Its host may have opened it.
        setShown(({ content }) => ({ visible: false, content }))
        layer.hide()
      },
    }),
    onRef,
  )

  // A host that asks again after the driver closed the dialog gets it again.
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
