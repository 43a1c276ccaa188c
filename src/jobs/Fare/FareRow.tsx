import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { toNumber } from '#/live/fare/fareParts'
import { formatAmount } from '#/rules/amounts'
import { textStyle } from '#/ui/textStyle'

type Props = {
  label?: string
  amount: Numeric | undefined
  /** For an important sum. */
  bold?: boolean
  /** For a part of a sum that stands in another row. */
  isPart?: boolean
  /** Shown beneath the amount. */
  children?: ReactNode
}

export const FareRow = ({ label, amount, bold = false, isPart = false, children }: Props) => (
  <View role="listitem" style={[styles.row, isPart && styles.part]}>
    <Text style={[styles.label, isPart && styles.partText, bold && styles.bold]}>{label}</Text>
    <View style={styles.end}>
      <Text style={[styles.amount, isPart && styles.partText, bold && styles.bold]}>
        {formatAmount(amount)}
      </Text>
      {children}
    </View>
  </View>
)

/** A row that is left out if its amount is 0 or missing. */
export const RowIfAny = (row: Pick<Props, 'label' | 'amount'>) =>
  toNumber(row.amount) ? <FareRow {...row} /> : null

/** A row that is left out only if its amount is missing. An amount of 0 shows. */
export const RowIfGiven = (row: Pick<Props, 'label' | 'amount'>) =>
  row.amount != null ? <FareRow {...row} /> : null

/** The single taxes. The row above shows their sum. */
export const TaxRows = ({ taxes }: { taxes: FareBreakdown['taxDetailsList'] }) =>
  taxes?.map(({ name, value }, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a tax has no id
    <FareRow key={index} isPart label={name} amount={value} />
  ))

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: SizeScale.size16 },
  part: { paddingStart: SizeScale.size16 },
  label: {
    flex: 1,
    ...textStyle('regular', 16, Colors.BlackColor700),
  },
  end: { alignItems: 'flex-end' },
  amount: { color: Colors.BlackColor900, fontFamily: Fonts.name.medium, fontSize: Fonts.size._16px },
  partText: { fontSize: Fonts.size._14px },
  bold: { color: Colors.Defaultblack, fontFamily: Fonts.name.bold, fontSize: Fonts.size._18px },
})
