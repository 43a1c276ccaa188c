/*
 * Holds the pieces that the incentive list and the details screen share. `ProgramTexts` builds on
 * `Titled` and `Note` to describe a program, `Bonus` writes a target with its amount, and
 * `DriverFigures` passes the driver's three figures to `Figures`. They keep no state and draw only
 * what they are given.
 */
import type { ReactNode } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { isOn } from '#/config/codes/isOn'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { IncentiveProgram } from '#/core/records/promotions'
import { Figures } from '#/features/earnings/Figures'
import { formatAmount } from '#/rules/amounts'
import { type DateValue, formatDate } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'

/**
 * Compared after conversion to a number, so the interval may come as 2 or as "2".
 */
const DAILY = 2

/** A program's title next to the incentive icon, with more text beneath it. */
export const Titled = ({ title, children }: { title?: string; children: ReactNode }) => (
  <View style={styles.titled}>
    <View style={styles.badge}>
      <Image source={Images.ic_incentive_details} style={styles.sign} />
    </View>
    <View style={styles.texts}>
      <Text style={styles.title}>{title}</Text>
      {children}
    </View>
  </View>
)

export const Note = ({ text }: { text: string }) => <Text style={styles.note}>{text}</Text>

/**
 * The end can have a pattern of its own, so that the year is written once: "01 Mar to 31 Mar 24".
 * Without one, both sides use the same pattern, as the hours do.
 */
const spanOf = (start: DateValue, end: DateValue, pattern: string, endPattern = pattern) =>
  `${formatDate(start, pattern, false)} to ${formatDate(end, endPattern, false)}`

/** A program's title, how long it runs and how it is counted. */
export function ProgramTexts({ program }: { program: IncentiveProgram }) {
  // Any other interval, and a missing one, gets the text for the end of the period.
  const mode =
    Number(program.calculation_interval) === DAILY ? Strings.package_type_daily : Strings.end_of_period
  return (
    <Titled title={program.incentive_title}>
      <View style={styles.validity}>
        <Note text={Strings.valid_from} />
        <View>
          <Note text={spanOf(program.start_date, program.end_date, 'DD MMM', 'DD MMM YY')} />
          {isOn(program.is_time_based) && (
            <Note text={spanOf(program.time_based_start, program.time_based_end, 'hh:mm A')} />
          )}
        </View>
      </View>
      <Text style={styles.mode}>{`${Strings.calculation_mode} ${mode}`}</Text>
    </Titled>
  )
}

/** A target, and the amount that the driver gets for reaching it. */
export const Bonus = ({ title, amount }: { title?: string; amount?: Numeric }) => (
  <View style={styles.bonus}>
    <Text style={styles.target}>{title}</Text>
    <Image source={Images.ic_incentive_target} />
    <Text style={styles.title}>{formatAmount(amount)}</Text>
  </View>
)

/**
 * All figures are optional. `DriverFigures` uses `||` and not `??`, so an empty text is also shown
 * as 0, and the row keeps its three cells while nothing is loaded.
 */
type Standing = { rejection?: Numeric; cancellation?: Numeric; completed?: Numeric; isOnBrand?: boolean }

/** The three figures by which every target is judged. */
export const DriverFigures = ({ rejection, cancellation, completed, isOnBrand }: Standing) => (
  <Figures
    isOnBrand={isOnBrand}
    figures={[
      [`${rejection || 0}%`, Strings.rejection],
      [`${cancellation || 0}%`, Strings.CancellationTitle],
      [completed || 0, Strings.Completed],
    ]}
  />
)

/**
 * `texts` and `target` take the width that is left in their rows. A long title therefore wraps
 * beside the badge, and the amount of a bonus stays at the end of its line. The badge's radius is
 * half its width, which makes it a circle.
 */
const styles = StyleSheet.create({
  titled: { flexDirection: 'row', gap: SizeScale.size12 },
  badge: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: Colors.BlackColor50,
  },
  sign: { width: 30, height: 30 },
  texts: { flex: 1, gap: SizeScale.size4 },
  title: textStyle('bold', 16),
  note: textStyle('regular', 14, Colors.BlackColor700),
  validity: { flexDirection: 'row', flexWrap: 'wrap', columnGap: SizeScale.size4 },
  mode: textStyle('bold', 14, Colors.BlackColor700),
  bonus: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size4 },
  target: { ...textStyle('medium', 16), flex: 1 },
})
