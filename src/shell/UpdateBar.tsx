import { StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'

/** A bar at the bottom of the screen that shows how much of an update has been loaded. */
export function UpdateBar({ progress }: { progress: number }) {
  return (
    <View role="progressbar" aria-label="Update" aria-valuenow={progress} style={styles.track}>
      <View style={[styles.bar, { width: `${progress}%` }]} />
    </View>
  )
}

const styles = StyleSheet.create({
  track: { position: 'absolute', bottom: 0, start: 0, end: 0, height: 3 },
  bar: { height: 3, backgroundColor: Colors.PrimaryColor700 },
})
