import { useEffect } from 'react'
import { AccessibilityInfo } from 'react-native'

/** Tells a driver who listens to his phone what has come on the screen, or changed there, without his asking. */
export function Announcement({ text }: { text: string }) {
  useEffect(() => {
    if (text) AccessibilityInfo.announceForAccessibility(text)
  }, [text])
  return null
}
