import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { formatAmount } from '#/rules/amounts'
import { formatDate } from '#/rules/dates'
import { secondsToHms } from '#/rules/durations'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { mirrored } from '#/ui/mirrored'
import { Spinner } from '#/ui/Spinner'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import type { Loaded } from '#/ui/screen/useLoaded'
import { textStyle } from '#/ui/textStyle'
import type { PeriodControl } from './EarningPeriod'
import type { EarningModel } from './earningApis'
import { Figures } from './Figures'

type Props = {
  totals: Loaded<EarningModel | undefined>
  /** The name for the jobs, if they are not trips. */
  tripLabel?: string
  /** "N" hides the amount. */
  subscriptionEnabled?: string
}

/** Shows a dash for an amount that is not known, so that nobody thinks he has earned nothing. */
const Amount = ({ totals }: Pick<Props, 'totals'>) => (
  <Text style={styles.amount}>
    {totals.status === 'ready' ? formatAmount(totals.data?.total_earning) : '–'}
  </Text>
)

function Totals({ totals, tripLabel, onlineHrs }: Props & { onlineHrs?: Numeric }) {
  if (totals.status === 'failed') return <LoadFailed onRetry={totals.reload} />
  if (totals.status === 'loading') return <Spinner style={styles.spinner} />
  const onlineTime = secondsToHms(onlineHrs ?? 0, ({ h, m }) => `${h}h : ${m}m`)
  return (
    <Figures
      figures={[
        [totals.data?.total_jobs ?? 0, tripLabel || Strings.Triplabel],
        [onlineTime, Strings.OnlinehrsTitle],
      ]}
    />
  )
}

/** Without `onPress` the arrow is not drawn but keeps its space, so that the title stays in the middle. */
function Arrow({
  label,
  image,
  onPress,
}: {
  label: string
  image: ImageSourcePropType
  onPress?: () => void
}) {
  if (!onPress) return <View style={styles.arrow} />
  return (
    <Clickable aria-label={label} style={styles.arrow} onPress={onPress}>
      <Image source={image} style={mirrored()} />
    </Clickable>
  )
}

/** A week, a month or a year with its totals, between the arrows that lead to the period before and after. */
export function WeeklySummaryTopView({ period, showPrevious, showNext, ...props }: Props & PeriodControl) {
  const { totals, subscriptionEnabled } = props
  const range = `${formatDate(period.startDate, 'DD MMM', false)} - ${formatDate(period.endDate, 'DD MMM YYYY', false)}`
  return (
    <View>
      <View style={styles.band}>
        <Arrow label="Previous" image={Images.ic_LeftBlackArrow} onPress={showPrevious} />
        <View aria-live="polite" style={styles.title}>
          {subscriptionEnabled !== 'N' && <Amount totals={totals} />}
          <Text style={styles.dates}>{range}</Text>
        </View>
        <Arrow label="Next" image={Images.ic_RightBlackArriw} onPress={showNext} />
      </View>
      <Totals {...props} onlineHrs={totals.data?.online_hours} />
    </View>
  )
}

/** Today with its totals. The date is in Unix seconds, the time online in seconds. */
export const TodaySummaryTopView = ({ date, ...props }: Props & { date: number; onlineHrs: number }) => (
  <View>
    {props.subscriptionEnabled !== 'N' && (
      <View style={styles.band}>
        <View style={styles.title}>
          <Amount totals={props.totals} />
          <Text style={styles.dates}>{formatDate(date, "dddd, DD MMM'YY")}</Text>
        </View>
      </View>
    )}
    <Totals {...props} />
  </View>
)

const styles = StyleSheet.create({
  band: {
    flexDirection: 'row',
    alignItems: 'center',
    padding: SizeScale.size16,
    borderBottomWidth: SizeScale.size1,
    borderColor: Colors.BlackColor200,
  },
  arrow: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, gap: SizeScale.size4 },
  amount: { ...textStyle('bold', 28), textAlign: 'center' },
  dates: { ...textStyle('regular', 15, Colors.BlackColor700), textAlign: 'center' },
  spinner: { height: SizeScale.size68 },
})
