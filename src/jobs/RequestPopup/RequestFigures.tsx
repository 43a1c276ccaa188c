import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { formatDistance } from '#/rules/distances'
import { Strings } from '#/strings/Strings'
import { Announcement } from '#/ui/Announcement'
import { useIsHalf } from '#/ui/screen/useIsTurned'
import { CountdownRing } from './CountdownRing'

type Props = {
  /** Metres to the pickup; absent until they are known. */
  distance?: number
  /** Minutes to the pickup; absent until they are known. */
  time?: number
  /** Shown in place of the minutes. */
  second?: { value: string; label: string }
  secondsLeft: number
  maxTime: number
  /** Leaves out the ring, because the driver does not have to answer. */
  isAssigned: boolean
  /** Shown in place of the ring, if the screen has room for a larger ring elsewhere. */
  children?: ReactNode
}

const Figure = ({ value, label }: { value: string; label: string }) => (
  <View style={styles.figure}>
    <Text style={styles.value}>{value}</Text>
    <Text style={styles.label}>{label}</Text>
  </View>
)

/** The distance and the time to the pickup, and how long the driver has to answer. */
export function RequestFigures({ distance, time, second, isAssigned, children, ...countdown }: Props) {
  const isHalf = useIsHalf()
  const way = distance === undefined ? undefined : formatDistance(distance)
  const minutes = time === undefined ? undefined : String(Number(time.toFixed(2)))
  const ring = !isAssigned && <CountdownRing {...countdown} side={isHalf ? 64 : 100} />
  return (
    <View style={styles.row}>
      {way && <Announcement text={`${Strings.DistanceTitle} ${way}`} />}
      <Figure value={way ?? '–'} label={Strings.DistanceTitle} />
      {isHalf ? ring || children : (children ?? ring)}
      <Figure value={minutes ?? '–'} label={Strings.ProgressTime} {...second} />
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
    paddingHorizontal: SizeScale.size12,
  },
  figure: { flex: 1, alignItems: 'center', gap: SizeScale.size4 },
  value: {
    color: Colors.Defaultblack,
    fontFamily: Fonts.name.bold,
    fontSize: Fonts.size._20px,
    textAlign: 'center',
  },
  label: {
    color: Colors.BlackColor700,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._16px,
    textAlign: 'center',
  },
})
