import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'
import { Strings } from '#/strings/Strings'
import { Button } from './buttons/Button'
import { useIsTurned } from './screen/useIsTurned'

type Props = {
  onRetry: () => void
  /** Where the driver may call for help: the veil lies over the screen's own button. */
  onSos?: () => void
}

/** Lies over a screen that no request can reach any more. */
export const LinkLost = ({ onRetry, onSos }: Props) => (
  <View role="alert" style={styles.cover}>
    <View style={[styles.notice, useIsTurned() && styles.aside]}>
      <Text style={styles.message}>{Strings.low_internet_msg}</Text>
      <Button title={Strings.retry} style={styles.button} onPress={onRetry} />
      {onSos && <Button title="SOS" buttonColor={Colors.RedColor900} style={styles.button} onPress={onSos} />}
    </View>
  </View>
)

/** What lies beneath stays legible: the driver may be on his way. */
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
  // Darker, so that nothing beneath mixes with the text.
  notice: {
    alignItems: 'center',
    gap: SizeScale.size24,
    padding: SizeScale.size24,
    borderRadius: SizeScale.size16,
    backgroundColor: Colors.Transparent75,
  },
  // Over the map, where it leaves the address in sight.
  aside: { alignSelf: 'flex-end', maxWidth: '52%' },
  message: {
    color: Colors.Defaultwhite,
    fontFamily: Fonts.name.semibold,
    fontSize: Fonts.size._18px,
    textAlign: 'center',
  },
  button: { width: wp(30) },
})
