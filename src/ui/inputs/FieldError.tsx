import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { alignStart } from '#/ui/textStyle'

type Props = {
  /** The field refers to this id, so that screen readers say the error there. */
  id: string
  error?: string
}

/** The error below a field. Screen readers say it when it appears. */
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
