import { useEffect, useRef } from 'react'
import type { TextInput } from 'react-native'

const DELAY = 500

/**
 * Opens the keyboard at a field when the screen has come to rest. Earlier the focus would be lost again: a dialog that
 * closes gives it back to where it was.
 */
export function useLateFocus(isWanted = true) {
  const field = useRef<TextInput>(null)
  useEffect(() => {
    if (!isWanted) return
    const timer = setTimeout(() => field.current?.focus(), DELAY)
    return () => clearTimeout(timer)
  }, [isWanted])
  return field
}
