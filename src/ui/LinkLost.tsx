import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'
import { Strings } from '#/strings/Strings'
import { Button } from './buttons/Button'
import { RetryButton } from './buttons/RetryButton'
import { useIsTurned } from './screen/useIsTurned'

type Props = {
  onRetry: () => void
  /** Give this if the screen has an SOS button, because that is covered now. */
  onSos?: () => void
}

/** Covers the screen while the live link is lost, because no request can reach the driver then. */
export const LinkLost = ({ onRetry, onSos }: Props) => (
  <View role="alert" style={styles.cover}>
    <View style={[styles.notice, useIsTurned() && styles.aside]}>
      <Text style={styles.message}>{Strings.low_internet_msg}</Text>
      <RetryButton style={styles.button} onRetry={onRetry} />
      {onSos && <Button title="SOS" buttonColor={Colors.RedColor900} style={styles.button} onPress={onSos} />}
    </View>
  </View>
)

/** So light that the driver can still read the screen behind it: he may be in the middle of a drive. */
const VEIL = 'rgba(23, 67, 88, 0.5)'

const styles = StyleSheet.create({
  cover: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    padding: SizeScale.size16,
    backgroundColor: VEIL,
  },
  // Darker than the rest, so that the message is easy to read over the screen behind it.
  notice: {
    alignItems: 'center',
    gap: SizeScale.size24,
    padding: SizeScale.size24,
    borderRadius: SizeScale.size16,
    backgroundColor: Colors.Transparent75,
  },
  // On a phone held sideways it covers only the map, and the address stays visible.
  aside: { alignSelf: 'flex-end', maxWidth: '52%' },
  message: {
    color: Colors.Defaultwhite,
    fontFamily: Fonts.name.semibold,
    fontSize: Fonts.size._18px,
    textAlign: 'center',
  },
  button: { width: wp(30) },
})
