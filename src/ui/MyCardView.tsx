import type { ReactNode } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { Colors } from '#/config/Colors'
import { CommonStyle } from './CommonStyle'

type Props = { children?: ReactNode; style?: StyleProp<ViewStyle> }

export const MyCardView = ({ children, style }: Props) => (
  <View style={[CommonStyle.CardStyle, styles.card, style]}>{children}</View>
)

const styles = StyleSheet.create({
  card: {
    elevation: 5,
    shadowColor: Colors.grayColor,
    shadowOffset: { width: 2, height: 4 },
    shadowOpacity: 0.4,
    shadowRadius: 1,
  },
})
