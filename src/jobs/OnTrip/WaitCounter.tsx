import { useEffect, useReducer } from 'react'
import { StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { secondsToHms } from '#/rules/durations'
import { Clickable } from '#/ui/buttons/Clickable'
import { Icon } from '#/ui/Icon'
import { useIsHalf } from '#/ui/screen/useIsTurned'

type Props = {
  /** Works the time out from what is stored: a count of its own would be wrong after the phone has slept. */
  readSeconds: () => number
  icon?: 'stop' | 'play-arrow'
  /** Without it the counter cannot be pressed. */
  onPress?: () => void
}

/** The time that the driver has waited, or still has to wait. */
export function WaitCounter({ readSeconds, icon, onPress }: Props) {
  const [, redraw] = useReducer((beats: number) => beats + 1, 0)
  useEffect(() => {
    const timer = setInterval(redraw, 1000)
    return () => clearInterval(timer)
  }, [])

  // In half a screen the map is only as high as one row of buttons, and the counter stands in that row.
  const isHalf = useIsHalf()
  return (
    <Clickable
      role={onPress ? 'button' : 'timer'}
      disabled={!onPress}
      onDoublePressDelay={300}
      style={[styles.chip, isHalf && styles.narrow]}
      onPress={onPress}
    >
      <Text style={[styles.time, isHalf && styles.small]}>{secondsToHms(readSeconds())}</Text>
      {icon && <Icon name={icon} size={28} color={Colors.Defaultwhite} />}
    </Clickable>
  )
}

const styles = StyleSheet.create({
  chip: {
    minWidth: 112,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: SizeScale.size8,
    paddingHorizontal: SizeScale.size16,
    borderRadius: 22,
    backgroundColor: Colors.PrimaryColor700,
  },
  narrow: {
    minWidth: 64,
    minHeight: 55,
    flexDirection: 'column',
    gap: 0,
    paddingHorizontal: SizeScale.size8,
  },
  time: {
    color: Colors.Defaultwhite,
    fontFamily: Fonts.name.bold,
    fontSize: Fonts.size._20px,
    fontVariant: ['tabular-nums'],
  },
  small: { fontSize: Fonts.size._16px },
})
