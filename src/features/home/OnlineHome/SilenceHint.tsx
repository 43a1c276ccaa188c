import { useEffect, useState } from 'react'
import { StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { onNextTouch, whenMute } from '#/platform/soundFile'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'

/** Milliseconds after the touch. By then its click has come, and nothing moves away under the finger. */
const A_CLICK = 100

/** Tells a driver who has not touched the page since it opened that it does not ring before that. */
export function SilenceHint() {
  const [isSilent, setIsSilent] = useState(false)
  useEffect(() => whenMute(() => setIsSilent(true)), [])
  useEffect(() => {
    if (isSilent) return onNextTouch(() => setTimeout(setIsSilent, A_CLICK, false))
  }, [isSilent])
  return (
    isSilent && (
      <Text role="status" style={styles.hint}>
        {Strings.touch_to_hear}
      </Text>
    )
  )
}

const styles = StyleSheet.create({
  hint: {
    ...textStyle('semibold', 16, Colors.Defaultwhite),
    paddingVertical: 12,
    paddingHorizontal: 16,
    backgroundColor: Colors.BlackColor900,
    textAlign: 'center',
  },
})
