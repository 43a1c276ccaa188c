/*
 * Draws a switch that holds no state and always looks switched on. A press only calls onChange,
 * and the parent takes the switch away once the driver is offline.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Strings } from '#/strings/Strings'

/**
 * No value is passed, since off is the only way to go from here.
 */
type Props = { onChange: () => void }

/** The switch to go offline. It stays on until the server has agreed, and disappears then. */
export const OnlineSwitch = ({ onChange }: Props) => (
  <Pressable role="switch" aria-checked style={styles.touchable} onPress={onChange}>
    <View style={styles.track}>
      <Text numberOfLines={1} style={styles.label}>
        {Strings.Online.toUpperCase()}
      </Text>
      <View style={styles.knob} />
    </View>
  </Pressable>
)

/**
 * The knob of 24 and the padding of 4 above and below fill the track height of 32. The area that
 * takes presses is higher, 48, and the track may grow beyond 90 for a longer label.
 */
const styles = StyleSheet.create({
  touchable: { minHeight: 48, justifyContent: 'center' },
  track: {
    minWidth: 90,
    height: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    padding: 4,
    borderRadius: 20,
    backgroundColor: Colors.Defaultwhite,
  },
  label: {
    flexGrow: 1,
    paddingStart: 4,
    color: Colors.SecondaryColor700,
    fontFamily: Fonts.name.bold,
    fontSize: 12,
    textAlign: 'center',
  },
  knob: { width: 24, height: 24, borderRadius: 12, backgroundColor: Colors.SecondaryColor700 },
})
