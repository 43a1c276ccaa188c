import { useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import type { TextInput, TextInputProps } from 'react-native'
import { isTakenAway, keepInView } from '#/platform/elements'

type Options = {
  value?: string
  label?: string
  error?: string
  isOptional?: boolean
  multiline?: boolean
  autoComplete?: TextInputProps['autoComplete']
  onSubmitEditing?: () => void
  onRef?: (field: TextInput) => void
  /** What the owner gets of a text; the text itself when absent. */
  readText?: (text: string) => string
}

/** What the text inputs of the kit share: the text and focus of the platform's field, and what is read out of it. */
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

  // The keyboard takes its room only after the field has got the focus.
  useEffect(() => {
    if (isFocused) return keepInView(ref.current)
  }, [isFocused])

  // The field shows what the driver has typed as long as the owner's value means the same. If it does not, the owner has
  // refused, changed or cleared the text.
  const isMeant = value === undefined || value === (options.readText?.(text) ?? text)
  const shown = isMeant ? text : value

  return {
    errorId,
    isFocused,
    /** The label stands above the text instead of in its place. */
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
      // A value is typed anew. Whoever was interrupted, or writes whole sentences, types on: his next letter must not
      // replace what stands there.
      selectTextOnFocus: !isInterrupted && !options.multiline,
      onFocus: () => setIsFocused(true),
      onBlur(event: object) {
        setIsFocused(false)
        setIsInterrupted(isTakenAway(event))
      },
    },
  }
}
