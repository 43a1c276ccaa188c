import type { ReactNode } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'

type Props = { children?: ReactNode; style?: StyleProp<ViewStyle> }

/** A container with a shadow. */
export const MyCardView = ({ children, style }: Props) => <View style={[styles.card, style]}>{children}</View>

const styles = StyleSheet.create({
  // The same soft shadow as Android draws for an elevation of 5.
  card: { boxShadow: '0 1px 3px rgba(0, 0, 0, 0.12), 0 4px 12px rgba(0, 0, 0, 0.14)' },
})
