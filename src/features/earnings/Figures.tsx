/*
 * Lays out pairs of value and label as equally wide cells in one row, on a plain or a
 * brand-coloured ground.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { textStyle } from '#/ui/textStyle'

/**
 * The label also serves as the React key, so it must not occur twice in one row.
 */
type Props = { figures: readonly (readonly [value: string | number, label: string])[]; isOnBrand?: boolean }

/** Values side by side, each above its label. */
export const Figures = ({ figures, isOnBrand }: Props) => (
  <View role="list" style={[styles.row, isOnBrand && styles.brand]}>
    {figures.map(([value, label]) => (
      <View key={label} role="listitem" style={styles.cell}>
        <Text style={[styles.value, isOnBrand && styles.large]}>{value}</Text>
        <Text style={[styles.label, isOnBrand && styles.white]}>{label}</Text>
      </View>
    ))}
  </View>
)

/**
 * `large` and `white` come after the plain styles in their arrays, so they win. `white` changes
 * only the colour, while `large` brings a whole text style.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', paddingVertical: SizeScale.size12 },
  brand: { paddingVertical: SizeScale.size20, backgroundColor: Colors.PrimaryColor700 },
  cell: { flex: 1, gap: 2, paddingHorizontal: SizeScale.size4 },
  value: { ...textStyle('semibold', 18), textAlign: 'center' },
  large: { ...textStyle('semibold', 26, Colors.Defaultwhite), textAlign: 'center' },
  label: { ...textStyle('regular', 14, Colors.BlackColor700), textAlign: 'center' },
  white: { color: Colors.Defaultwhite },
})
