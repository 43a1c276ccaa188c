import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { RetryButton } from '#/ui/buttons/RetryButton'
import { textStyle } from '#/ui/textStyle'

type Props = {
  /** Names the amount that cannot be shown. */
  label: string
  /** Names what the server has not told. */
  unread: string
  /** Whether it is being asked for again. */
  isAsking?: boolean
  onRetry: () => void
}

/** Shown in place of an amount that could not be read. A wrong one would cost the driver or his customer money. */
export const UnreadAmount = ({ label, unread, isAsking, onRetry }: Props) => (
  <View role="alert" style={styles.notice}>
    <View style={styles.texts}>
      <Text style={styles.label}>{label}</Text>
      <Text style={styles.reason}>{`${unread}: ${Strings.something_went_wrong}`}</Text>
    </View>
    <RetryButton isBusy={isAsking} style={styles.button} onRetry={onRetry} />
  </View>
)

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    padding: SizeScale.size16,
    gap: SizeScale.size12,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.RedColor50,
  },
  texts: { flex: 1, gap: SizeScale.size4 },
  label: textStyle('bold', 18),
  reason: textStyle('regular', 16, Colors.RedColor900),
  button: { minWidth: 100 },
})
