/*
 * Draws an endless loading bar purely from styles: a clipped track and a runner that a keyframe
 * animation moves across it, with no state or timers.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Strings } from '#/strings/Strings'

type Props = { style?: StyleProp<ViewStyle> }

/** A thin moving line that shows that something is loading. */
export const ProgressLine = ({ style }: Props) => (
  <View role="progressbar" aria-label={Strings.loading} style={[styles.track, style]}>
    <View style={styles.runner} />
  </View>
)

/**
 * The shifts are shares of the runner's own width: 250% of its 40% is the full track, so each
 * round starts and ends out of sight.
 */
const styles = StyleSheet.create({
  track: { height: 3, borderRadius: 2, backgroundColor: Colors.PrimaryColor500With10, overflow: 'hidden' },
  runner: {
    width: '40%',
    height: '100%',
    borderRadius: 2,
    backgroundColor: Colors.PrimaryColor700,
    animationDuration: '1200ms',
    animationIterationCount: 'infinite',
    animationTimingFunction: 'ease-in-out',
    animationKeyframes: { from: { transform: 'translateX(-100%)' }, to: { transform: 'translateX(250%)' } },
  } as ViewStyle,
})
