/*
 * Draws a label and its value in one row, with an optional icon in front, an action before the
 * value and further content beneath it.
 */
import type { ReactNode } from 'react'
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { alignEnd, textStyle } from '#/ui/textStyle'

type Props = {
  icon?: ImageSourcePropType
  label: string
  /**
   * A value of 0 is drawn like any other, as it is not checked before it is shown.
   */
  value: string | number
  /** A small button before the value. */
  action?: ReactNode
  /** Beneath the value. */
  children?: ReactNode
}

/** One fact about a job. */
export const InfoRow = ({ icon, label, value, action, children }: Props) => (
  <View style={styles.row}>
    {icon && <Image source={icon} style={styles.icon} />}
    <Text style={styles.label}>{label}</Text>
    {action}
    <View style={styles.end}>
      <Text style={styles.value}>{value}</Text>
      {children}
    </View>
  </View>
)

/**
 * The label grows into the spare width and so pushes the value to the end. When space is short
 * both shrink, but in a row of 300 the label keeps at least 105.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size12 },
  icon: { width: 24, height: 24 },
  // The label stays readable beside a long value.
  label: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: '35%',
    ...textStyle('regular', 17, Colors.BlackColor700),
  },
  end: { flexShrink: 1, alignItems: 'flex-end' },
  value: { ...textStyle('semibold', 17), ...alignEnd },
})
