import { useEffect } from 'react'
import { AccessibilityInfo } from 'react-native'

/** Has the screen reader say a text, when something has appeared or changed on the screen by itself. */
export function Announcement({ text }: { text: string }) {
  useEffect(() => {
    if (text) AccessibilityInfo.announceForAccessibility(text)
  }, [text])
  return null
}
