import { type ReactNode, useEffect, useState } from 'react'
import { type InstanceRef, useInstance } from './appWide'
import { createTurnsOver, screenInFront } from './createTurnsOver'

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
  /** Hears once that this dialog is gone, whoever has hidden it. */
  onClosed?: () => void
  /**
   * The key of the screen to which it belongs, as `screenInFront` gave it to one who may be late; "all" for what leaves no
   * work possible on any. The screen before the driver when absent.
   */
  screen?: string
}

/** The same for a dialog that a screen places itself and opens with `visible`. */
export type DialogProps = Omit<DialogOptions, 'extraView'> &
  InstanceRef<[DialogOptions], () => void> & {
    visible?: boolean
    children?: ReactNode
    /** Called for each touch outside and each back press, also when the dialog is not cancelable. */
    onTouchOutside?: () => void
    onDismiss?: () => void
  }

/** Asked again before its answer, a question takes its own place. */
const isSameQuestion = (one: DialogOptions, other: DialogOptions): boolean =>
  !one.extraView && !other.extraView && one.title === other.title && one.message === other.message

/** What a dialog draws: its props, overlaid by what was shown or hidden by code. */
export function useDialog(
  { visible = false, children, onTouchOutside, onRef, ...props }: DialogProps,
  { keepsContent = false } = {},
) {
  const [shown, setShown] = useState<{ visible?: boolean; content?: DialogOptions }>({})
  const [turns] = useState(() =>
    createTurnsOver<DialogOptions>(
      next =>
        setShown(({ content }) => ({
          visible: !!next,
          content: next && !keepsContent ? next : content,
        })),
      isSameQuestion,
    ),
  )
  useEffect(() => turns.follow(), [turns])
  const instance = useInstance<[DialogOptions], () => void>(
    () => ({
      showDialog(content) {
        const { screen = screenInFront() } = content
        return turns.lay(content, screen === 'all' ? undefined : screen)
      },
      hideDialog() {
        // One that its host has opened is none of these.
        if (!turns.hide()) setShown(({ content }) => ({ visible: false, content }))
      },
    }),
    onRef,
  )

  // A host that asks again after the driver closed the dialog gets it again.
  const [wasAsked, setWasAsked] = useState(visible)
  if (visible !== wasAsked) {
    setWasAsked(visible)
    if (visible) setShown(({ content }) => ({ content }))
  }

  const content: DialogOptions = shown.content ?? { ...props, extraView: children }
  const answered = (button: DialogButton | undefined) =>
    button && { ...button, onPress: () => turns.answer(button.onPress) }
  return {
    ...content,
    positiveButton: answered(content.positiveButton),
    negativeButton: answered(content.negativeButton),
    visible: shown.visible ?? visible,
    hide: instance.hideDialog,
    touchOutside() {
      if (content.cancelable) instance.hideDialog()
      onTouchOutside?.()
    },
  }
}
