import { StatusBar, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Spinner } from '#/ui/Spinner'

type Props = {
  message?: string
  /** Give a background colour to hide the content beneath. */
  style?: StyleProp<ViewStyle>
}

/** Covers its parent with a spinner while the screen is loading. */
export const ProgressView = ({ message, style }: Props) => (
  <View style={[styles.cover, style]}>
    <StatusBar translucent backgroundColor="transparent" />
    <Spinner size="large" />
    {!!message && <Text style={styles.message}>{message}</Text>}
  </View>
)

const styles = StyleSheet.create({
  cover: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    start: 0,
    end: 0,
    alignItems: 'center',
    justifyContent: 'center',
  },
  message: {
    marginTop: 16,
    color: Colors.PrimaryColor700,
    fontFamily: Fonts.name.medium,
    fontSize: Fonts.size._17px,
    textAlign: 'center',
  },
})
