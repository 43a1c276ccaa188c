import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { textStyle } from '#/ui/textStyle'

/**
 * The fields of a form in a scrolling column. The button scrolls with them, so that it takes no room while the keyboard
 * is open.
 */
export const FormBody = ({ button, children }: { button?: ReactNode; children: ReactNode }) => (
  <ScrollContainer>
    <View style={styles.fields}>{children}</View>
    <View style={styles.foot}>{button}</View>
  </ScrollContainer>
)

/** Puts a label above a control that has none of its own. */
export const Labelled = ({ label, children }: { label: string; children: ReactNode }) => (
  <View>
    <Text style={styles.label}>{label}</Text>
    {children}
  </View>
)

const styles = StyleSheet.create({
  fields: {
    flexGrow: 1,
    gap: SizeScale.size16,
    paddingHorizontal: SizeScale.size16,
    paddingTop: SizeScale.size12,
  },
  foot: { padding: SizeScale.size16, paddingTop: SizeScale.size24 },
  label: textStyle('light', 15, Colors.BlackColor600),
})
