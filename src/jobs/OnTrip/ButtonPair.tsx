/*
 * Lays out the given buttons in one row and uses each title as the React key, so the titles in a
 * row must differ.
 */
import { StyleSheet, View } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { Button } from '#/ui/buttons/Button'

/** Two outlined buttons side by side. */
export const ButtonPair = ({ buttons }: { buttons: readonly { title: string; onPress: () => void }[] }) => (
  <View style={styles.row}>
    {buttons.map(button => (
      <Button key={button.title} bordered style={styles.button} {...button} />
    ))}
  </View>
)

/**
 * Equal `flex` shares out the width evenly; a single button fills the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: SizeScale.size16 },
  button: { flex: 1 },
})
