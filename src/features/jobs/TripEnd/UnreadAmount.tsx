import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/Colors'
import { Fonts } from '#/config/Fonts'
import { SizeScale } from '#/config/SizeScale'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/Button'

type Props = {
  /** The amount that nobody can tell the driver. */
  label: string
  /** What the server did not tell. */
  unread: string
  onRetry: () => void
}

/** Stands in the place of an amount that could not be read: a wrong one would cost the driver or his customer money. */
export const UnreadAmount = ({ label, unread, onRetry }: Props) => (
  <View role="alert" style={styles.notice}>
    <View style={styles.texts}>
      <Text style={styles.label}>{label}</Text>
      <Text style={styles.reason}>{`${unread}: ${Strings.something_went_wrong}`}</Text>
    </View>
    <Button title={Strings.retry} style={styles.button} onPress={onRetry} />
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
  label: {
    color: Colors.BlackColor900,
    fontFamily: Fonts.name.bold,
    fontSize: Fonts.size._18px,
    textAlign: 'start' as 'auto',
  },
  reason: {
    color: Colors.RedColor900,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._16px,
    textAlign: 'start' as 'auto',
  },
  button: { minWidth: 100 },
})
