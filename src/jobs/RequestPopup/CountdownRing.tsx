/*
 * Draws a ring that empties as the time runs out, with the seconds in its middle. It keeps no
 * timer or state, so it moves only when the caller passes a new `secondsLeft`.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'

type Props = {
  secondsLeft: number
  /** The seconds at which the ring is full. */
  maxTime: number
  side: number
  width?: number
}

/** Shows how much time the driver has left to answer. */
export function CountdownRing({ secondsLeft, maxTime, side, width = side < 100 ? 6 : 8 }: Props) {
  // More seconds than the maximum still give a full ring, and a maximum of 0 gives an empty one
  // without dividing by it.
  const share = maxTime > 0 ? Math.min(secondsLeft / maxTime, 1) : 0
  const middle = side / 2
  // Half the stroke lies outside the radius. With side 100 and width 8, r is 46, and 46 + 4 just
  // reaches the edge.
  const circle = { cx: middle, cy: middle, r: (side - width) / 2, fill: 'none', strokeWidth: width }
  // Three digits need room within the ring.
  const fontSize = Math.min(0.4 * side, 40) * (secondsLeft > 99 ? 0.8 : 1)
  return (
    <View role="timer" aria-live="off" style={[styles.ring, { width: side, height: side }]}>
      <svg aria-hidden width={side} height={side} style={{ position: 'absolute' }}>
        <circle {...circle} stroke={Colors.BlackColor200} />
        <circle
          {...circle}
          stroke={Colors.PrimaryColor700}
          strokeLinecap={share > 0 ? 'round' : 'butt'}
          pathLength={100}
          strokeDasharray={`${100 * share} 100`}
          transform={`rotate(-90 ${middle} ${middle})`}
        />
      </svg>
      <Text style={[styles.seconds, { fontSize }]}>{secondsLeft}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  ring: { alignItems: 'center', justifyContent: 'center' },
  seconds: { color: Colors.Defaultblack, fontFamily: Fonts.name.bold },
})
