import { useEffect, useState } from 'react'
import { Pressable, StyleSheet, Text } from 'react-native'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { NoticeArea } from '#/platform/NoticeArea'
import { steadyTime } from '#/platform/phoneClock'
import { motion } from '#/ui/motion'
import { useIsTurned } from '#/ui/screen/useIsTurned'
import { alignStart } from '#/ui/textStyle'

type SnackbarOptions = {
  text: string
  /** Milliseconds; "long" is a little less than three seconds. */
  duration?: number | 'long'
  backgroundColor?: string
  textColor?: string
}

const LONG = 2750

/**
 * Milliseconds after a message in which the next one only takes its place. Calls that fail together tell of it one
 * after the other. If each message rose, it would flicker, and screen readers would begin anew each time.
 */
const TOGETHER = 1000

/** `since` is the `steadyTime` at which it rose. */
type Shown = SnackbarOptions & { since: number }

let display: ((change: (shown?: Shown) => Shown | undefined) => void) | undefined

/**
 * Shows short messages at the bottom of the screen, which disappear by themselves. It is mounted once for the whole
 * application.
 */
export function Snackbar() {
  const [notice, setNotice] = useState<Shown>()
  const isTurned = useIsTurned()

  useEffect(() => {
    display = setNotice
    return () => {
      if (display === setNotice) display = undefined
    }
  }, [])

  useEffect(() => {
    if (!notice) return
    const { duration = 'long' } = notice
    const timer = setTimeout(() => setNotice(undefined), duration === 'long' ? LONG : duration)
    return () => clearTimeout(timer)
  }, [notice])

  if (!notice) return null
  return (
    <NoticeArea>
      {/* A touch closes the message, because it may cover the very button that the driver needs next. */}
      <Pressable
        key={notice.since}
        role="alert"
        tabIndex={-1}
        style={[
          styles.bar,
          isTurned && styles.aside,
          { backgroundColor: notice.backgroundColor },
          motion.announce,
        ]}
        onPress={() => setNotice(undefined)}
      >
        <Text style={[styles.text, { color: notice.textColor }]}>{notice.text}</Text>
      </Pressable>
    </NoticeArea>
  )
}

/**
 * Shows a message. One that is shown again rises again and has its full time: a driver who presses twice must see that
 * the second press has failed, too.
 */
Snackbar.show = (options: SnackbarOptions): void => {
  const now = steadyTime()
  display?.(shown => ({ ...options, since: shown && now - shown.since < TOGETHER ? shown.since : now }))
}
/** Hides the message if it has this text. Without a text, hides any message. */
Snackbar.hide = (text?: string): void =>
  display?.(shown => (text === undefined || shown?.text === text ? undefined : shown))

const styles = StyleSheet.create({
  bar: {
    margin: SizeScale.size12,
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size14,
    borderRadius: SizeScale.size8,
    pointerEvents: 'auto',
    boxShadow: '0 4px 16px rgba(0, 0, 0, 0.2)',
  },
  // On a phone held sideways it is above the map, so that it covers no button of the panel.
  aside: { alignSelf: 'flex-end', maxWidth: '50%' },
  text: {
    fontFamily: Fonts.name.medium,
    fontSize: Fonts.size._15px,
    lineHeight: SizeScale.size20,
    ...alignStart,
  },
})
