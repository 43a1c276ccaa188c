/*
 * Renders a level-two heading whose look comes entirely from one fixed style.
 */
import { StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { textStyle } from './textStyle'

/** The title of a section, on a grey band. */
export const SectionTitle = ({ title }: { title?: string }) => (
  <Text role="heading" aria-level={2} style={styles.band}>
    {title}
  </Text>
)

/**
 * The text style is spread first, so the keys after it win. Capitals are a matter of drawing; the
 * title string stays as given.
 */
const styles = StyleSheet.create({
  band: {
    ...textStyle('semibold', 14, Colors.BlackColor700),
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size10,
    textTransform: 'uppercase',
    backgroundColor: Colors.BlackColor100,
  },
})
