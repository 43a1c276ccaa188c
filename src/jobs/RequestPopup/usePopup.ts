import { useIsFocused } from '@react-navigation/native'
import { useEffect, useLayoutEffect, useSyncExternalStore } from 'react'
import { holdBackButton } from '#/platform/application'
import type { Popup } from './createPopup'

type Control = {
  popup: Popup
  /** Returns the function that closes the popup. */
  open: () => () => void
  onBack: () => void
}

/** Shows a popup's question, and gives it the phone's back button while it lies on top. */
export function usePopup({ popup, open, onBack }: Control) {
  const { question, onYes, onNo } = popup
  const { onSure } = useSyncExternalStore(question.subscribe, question.read)
  const isInFront = useIsFocused()
  // A layout effect, because the driver may press the back button as soon as he sees the popup. A popup that has opened
  // beneath another one must not take the presses that are meant for that one.
  useLayoutEffect(() => (isInFront ? holdBackButton(onBack) : undefined), [isInFront, onBack])
  useEffect(open, [open])
  return { isInFront, question: { visible: !!onSure, onYes, onNo } }
}
