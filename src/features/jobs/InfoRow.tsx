/*
 * Lays out a label and its value in one row, with an optional icon before them and optional
 * content beneath the value. The label takes the free width, which pushes the value to the far
 * end.
 */
import type { ReactNode } from 'react'
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/Colors'
import { Fonts } from '#/config/Fonts'
import { SizeScale } from '#/config/SizeScale'

type Props = {
  icon?: ImageSourcePropType
  label: string
  /**
   * Drawn as it comes, so amounts and units must be formatted by the caller; a 0 shows as 0.
   */
  value: string | number
  /** Beneath the value. */
  children?: ReactNode
}

/** One fact about a job. */
export const InfoRow = ({ icon, label, value, children }: Props) => (
  <View style={styles.row}>
    {icon && <Image source={icon} style={styles.icon} />}
    <Text style={styles.label}>{label}</Text>
    <View style={styles.end}>
      <Text style={styles.value}>{value}</Text>
      {children}
    </View>
  </View>
)

/**
 * flexShrink on end lets a long value wrap instead of running out of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size12 },
  icon: { width: 24, height: 24 },
  label: {
    flex: 1,
    color: Colors.BlackColor700,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._17px,
    textAlign: 'start' as 'auto',
  },
  end: { flexShrink: 1, alignItems: 'flex-end' },
  value: { color: Colors.BlackColor900, fontFamily: Fonts.name.semibold, fontSize: Fonts.size._17px },
})
