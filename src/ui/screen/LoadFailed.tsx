import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { RetryButton } from '#/ui/buttons/RetryButton'
import { textStyle } from '#/ui/textStyle'

/**
 * Shown in place of content that could not be loaded, with a button to try again. Without it the driver might think that
 * there is nothing.
 */
export const LoadFailed = ({ onRetry }: { onRetry: () => void }) => (
  <View style={styles.notice}>
    <Text style={styles.message}>{Strings.something_went_wrong}</Text>
    <RetryButton style={styles.button} onRetry={onRetry} />
  </View>
)

const styles = StyleSheet.create({
  notice: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: SizeScale.size16,
    padding: SizeScale.size24,
  },
  message: { ...textStyle('semibold', 17, Colors.BlackColor700), textAlign: 'center' },
  button: { minWidth: 140 },
})
