/*
 * Draws an on/off switch that keeps no state: a press only calls `onToggle`, and the knob moves
 * once the caller passes the new `isOn`.
 */
import { Pressable, StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'

type Props = { label: string; isOn: boolean; onToggle: () => void }

/** A switch in the edition's colours. */
export const Toggle = ({ label, isOn, onToggle }: Props) => (
  <Pressable role="switch" aria-label={label} aria-checked={isOn} style={styles.touch} onPress={onToggle}>
    <View style={[styles.track, isOn && styles.on]}>
      <View style={styles.knob} />
    </View>
  </Pressable>
)

/**
 * `alignItems` moves the knob, which has no position of its own: it travels 48 - 2 * 3 - 22 = 20.
 */
const styles = StyleSheet.create({
  // Makes the area that takes touches higher than the visible switch.
  touch: { paddingVertical: 10 },
  track: {
    width: 48,
    padding: 3,
    alignItems: 'flex-start',
    borderRadius: 14,
    backgroundColor: Colors.BlackColor600,
  },
  on: { alignItems: 'flex-end', backgroundColor: Colors.PrimaryColor700 },
  knob: { width: 22, height: 22, borderRadius: 11, backgroundColor: Colors.Defaultwhite },
})
