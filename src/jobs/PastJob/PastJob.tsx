import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { PlusWallet, Tile, Tiles } from '#/jobs/JobLists/JobCard'
import { NamedPlaces, type Places } from '#/jobs/NamedPlaces'
import { toNumber } from '#/live/fare/fareParts'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { formatOnlyDistance } from '#/rules/distances'
import { getPaymentModeText, jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { SectionTitle } from '#/ui/SectionTitle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { textStyle } from '#/ui/textStyle'

/** The frame of a past job's screen, with a button for help with that job. */
export const PastJobScreen = ({
  jobId,
  tripType,
  children,
}: {
  jobId: Id
  tripType: number
  children: ReactNode
}) => (
  <MainContainer
    header={{
      ...backHeader(Strings.TripDetailsHeaderTitle),
      right: [
        {
          text: Strings.HELP,
          onPress: () => NavigationService.push('HelpList', { trip_id: jobId, trip_type: tripType }),
        },
      ],
    }}
  >
    <ScrollContainer tabIndex={0}>{children}</ScrollContainer>
  </MainContainer>
)

type Props = {
  total: Numeric | undefined
  /** Absent for a job that was cancelled, since nobody has paid. */
  payment: { mode: Numeric | undefined; walletId?: Id } | undefined
  /** The job's number, shown in the corner if the details do not have it. */
  number?: Id
  minutes: Numeric | undefined
  /** In the company's unit. */
  distance: Numeric | undefined
  /** The address of a picture of the road that was driven. */
  picture: string | undefined
  places: Places | undefined
}

/** An amount in the company's second currency, if it has one. */
export const SecondAmount = ({ amount }: { amount: Numeric | undefined }) =>
  store.getState().session.secondary_company_currency ? (
    <Text style={styles.note}>{formateAmountByCurrencyExchageRate(amount)}</Text>
  ) : null

/** Returns nothing for a value that the server has not sent. */
const twoDecimals = (value: Numeric | undefined) => (value == null ? undefined : toNumber(value).toFixed(2))

/** The fare of a past job, its time, its distance and its stops. */
export const PastJobSummary = ({ total, payment, number, minutes, distance, picture, places }: Props) => (
  <>
    <View style={styles.amount}>
      <Text style={styles.number}>{jobNumber(number)}</Text>
      <Text style={styles.total}>{formatAmount(total)}</Text>
      <SecondAmount amount={total} />
      {payment && (
        <View style={styles.payment}>
          <Text style={[styles.note, styles.paidBy]}>
            {Strings.formatString(Strings.PaymenetSuccessMessage, getPaymentModeText(toNumber(payment.mode)))}
          </Text>
          <PlusWallet walletId={payment.walletId} />
        </View>
      )}
    </View>
    <View style={styles.part}>
      <Tiles>
        <Tile value={(twoDecimals(minutes) ?? 0) + Strings.ProgressTime} label={Strings.TimeTitle} />
        <Tile value={formatOnlyDistance(twoDecimals(distance))} label={Strings.DistanceTitle} />
      </Tiles>
    </View>
    <View style={styles.band}>
      {!!picture && (
        <MyNetworkImage
          aria-label="Route"
          source={{ uri: picture }}
          resizeMode="stretch"
          style={styles.picture}
        />
      )}
    </View>
    <View style={styles.part}>
      <NamedPlaces {...places} />
    </View>
  </>
)

/** A part of a past job's screen, with a title. */
export const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <>
    <SectionTitle title={title} />
    <View style={styles.part}>{children}</View>
  </>
)

const PICTURE_HEIGHT = 180

const styles = StyleSheet.create({
  amount: {
    alignItems: 'center',
    gap: SizeScale.size4,
    padding: SizeScale.size24,
    backgroundColor: Colors.BlackColor100,
  },
  number: { ...textStyle('medium', 14, Colors.BlackColor700), position: 'absolute', top: 8, end: 16 },
  total: textStyle('bold', 32),
  payment: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size4 },
  note: textStyle('regular', 15, Colors.BlackColor700),
  // In some languages the sentence takes two lines.
  paidBy: { flexShrink: 1, textAlign: 'center' },
  part: { gap: SizeScale.size12, padding: SizeScale.size16 },
  band: { height: PICTURE_HEIGHT, backgroundColor: Colors.BlackColor200 },
  picture: { width: '100%', height: PICTURE_HEIGHT },
})
