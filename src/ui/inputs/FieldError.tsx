import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { alignStart } from '#/ui/textStyle'

type Props = {
  /** Ties the text to its field. */
  id: string
  error?: string
}

/** What is wrong with a field, under it; read out as it appears. */
export const FieldError = ({ id, error }: Props) => (
  <View id={id} aria-live="polite">
    {!!error && <Text style={styles.error}>{error}</Text>}
  </View>
)

const styles = StyleSheet.create({
  error: {
    marginTop: 4,
    color: Colors.RedColor700,
    fontFamily: Fonts.name.regular,
    fontSize: 14,
    ...alignStart,
  },
})
