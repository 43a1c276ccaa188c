import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import type { DashboardFigures } from '#/net/clients/DashboardApi'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { motion, movesOnce } from '#/ui/motion'
import { useIsTurned } from '#/ui/screen/useIsTurned'
import { textStyle } from '#/ui/textStyle'

const Figure = ({ value, label }: { value: string; label: string }) => (
  <View style={styles.figure}>
    <Text numberOfLines={1} style={styles.value}>
      {value}
    </Text>
    <Text numberOfLines={1} style={styles.label}>
      {label}
    </Text>
  </View>
)

/**
 * The driver's earnings and trips of today, and his ratings. The panel has its full height even before the figures have
 * loaded.
 */
export function FiguresPanel({ today_section, profile_section }: Partial<DashboardFigures>) {
  const { total_revenue, total_trip = 0 } = today_section ?? {}
  const { acceptance_ratio = 0, average_rating = 0, cancellation_ratio = 0 } = profile_section ?? {}
  // On a phone held sideways all is in one line, to leave height for the map.
  const isTurned = useIsTurned()
  return (
    <View ref={movesOnce} style={[styles.panel, isTurned && styles.line, motion.rise]}>
      <View style={styles.row}>
        <Figure value={formatAmount(total_revenue)} label={Strings.EarningsTitle} />
        <Figure value={String(total_trip)} label={Strings.TotalTripsTitle} />
      </View>
      <View style={styles.row}>
        <Figure value={`${acceptance_ratio}%`} label={Strings.AcceptanceTitle} />
        <Figure value={String(average_rating)} label={Strings.RatingsTitle} />
        <Figure value={`${cancellation_ratio}%`} label={Strings.CancellationTitle} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  panel: {
    gap: SizeScale.size12,
    paddingVertical: SizeScale.size16,
    paddingHorizontal: SizeScale.size8,
    backgroundColor: Colors.PrimaryColor700,
  },
  line: { flexDirection: 'row' },
  row: { flexDirection: 'row', flexGrow: 1 },
  // The figures share the width equally, but a long amount gets as much as it needs.
  figure: { flexGrow: 1, flexShrink: 0, flexBasis: '33%', alignItems: 'center' },
  value: { ...textStyle('bold', 20, Colors.Defaultwhite), fontVariant: ['tabular-nums'] },
  label: textStyle('medium', 14, Colors.Defaultwhite),
})
