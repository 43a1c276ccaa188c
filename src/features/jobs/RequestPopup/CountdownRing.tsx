/*
 * Draws a ring that empties as the seconds run out, with their number in the middle. It has no
 * clock of its own: each step comes from the caller as a new secondsLeft.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'

type Props = {
  secondsLeft: number
  /** Seconds that fill the ring. */
  maxTime: number
}

const SIDE = 100
const WIDTH = 8
/**
 * Half of the stroke lies outside the radius, so r is (100 - 8) / 2 = 46 and the outer edge ends
 * at 50, just within the box.
 */
const circle = { cx: SIDE / 2, cy: SIDE / 2, r: (SIDE - WIDTH) / 2, fill: 'none', strokeWidth: WIDTH }

/** How much of his time to answer the driver has left. */
export function CountdownRing({ secondsLeft, maxTime }: Props) {
  // 15 of 30 seconds give 0.5, a dash of 50 on a path counted as 100. More time than maxTime still
  // gives one full ring, and a maxTime of 0 an empty one.
  const share = maxTime > 0 ? Math.min(secondsLeft / maxTime, 1) : 0
  // The rotation moves the start of the arc from the right to the top. At 0 the cap is butt,
  // because a round cap would leave a dot.
  return (
    <View role="timer" aria-live="off" style={styles.ring}>
      <svg
        aria-hidden
        viewBox={`0 0 ${SIDE} ${SIDE}`}
        width={SIDE}
        height={SIDE}
        style={{ position: 'absolute' }}
      >
        <circle {...circle} stroke={Colors.BlackColor200} />
        <circle
          {...circle}
          stroke={Colors.PrimaryColor700}
          strokeLinecap={share > 0 ? 'round' : 'butt'}
          pathLength={100}
          strokeDasharray={`${100 * share} 100`}
          transform={`rotate(-90 ${SIDE / 2} ${SIDE / 2})`}
        />
      </svg>
      <Text style={styles.seconds}>{secondsLeft}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  ring: { width: SIDE, height: SIDE, alignItems: 'center', justifyContent: 'center' },
  seconds: { color: Colors.Defaultblack, fontFamily: Fonts.name.bold, fontSize: 40 },
})
