import { useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import type { TextInput, TextInputProps } from 'react-native'
import { isTakenAway } from '#/platform/elements'

type Options = {
  value?: string
  label?: string
  error?: string
  isOptional?: boolean
  multiline?: boolean
  autoComplete?: TextInputProps['autoComplete']
  onSubmitEditing?: () => void
  onRef?: (field: TextInput) => void
  /** Converts the typed text for the form. If absent, the form gets the text as it is. */
  readText?: (text: string) => string
  onBlur?: () => void
}

/** The logic that both text fields share: their text, their focus, and what screen readers say. */
export function useTextField({ value, label, error, isOptional = true, onRef, ...options }: Options) {
  const ref = useRef<TextInput>(null)
  const errorId = useId()
  const [text, setText] = useState('')
  const [isFocused, setIsFocused] = useState(false)
  const [isInterrupted, setIsInterrupted] = useState(false)
  const handOver = useEffectEvent(() => {
    if (ref.current) onRef?.(ref.current)
  })
  useEffect(() => handOver(), [])

  // Show the typed text as long as the form's value means the same. If it does not, the form has rejected, changed or
  // cleared the text, and its value shows.
  const isMeant = value === undefined || value === (options.readText?.(text) ?? text)
  const shown = isMeant ? text : value

  return {
    errorId,
    isFocused,
    /** Whether the label shows above the text, and not in its place. */
    isFloated: isFocused || !!shown,
    setText,
    field: {
      ref,
      value: shown,
      'aria-label': label,
      'aria-required': !isOptional,
      'aria-invalid': !!error,
      'aria-describedby': errorId,
      autoComplete: options.autoComplete,
      onSubmitEditing: options.onSubmitEditing,
      // Select the text, so that typing replaces it. But not if the driver was interrupted while typing, or if the
      // field is for whole sentences: then he wants to go on with his text.
      selectTextOnFocus: !isInterrupted && !options.multiline,
      onFocus: () => setIsFocused(true),
      onBlur(event: object) {
        setIsFocused(false)
        setIsInterrupted(isTakenAway(event))
        options.onBlur?.()
      },
    },
  }
}
