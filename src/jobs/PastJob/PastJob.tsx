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
import { read } from '#/live/fare/fareParts'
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

/** The frame of a past job, with the way to help for it. */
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
  /** Absent for a job that was cancelled: nobody has paid. */
  payment: { mode: Numeric | undefined; walletId?: Id } | undefined
  /** In the corner, where the details do not name it. */
  number?: Id
  minutes: Numeric | undefined
  /** In the company's unit. */
  distance: Numeric | undefined
  /** The address of the picture of the road driven. */
  picture: string | undefined
  places: Places | undefined
}

/** An amount in the company's second currency, where it has one. */
export const SecondAmount = ({ amount }: { amount: Numeric | undefined }) =>
  store.getState().session.secondary_company_currency ? (
    <Text style={styles.note}>{formateAmountByCurrencyExchageRate(amount)}</Text>
  ) : null

/** Nothing for what the server has not told. */
const twoDecimals = (value: Numeric | undefined) => (value == null ? undefined : read(value).toFixed(2))

/** What a past job brought, how long and how far it was, and where it led. */
export const PastJobSummary = ({ total, payment, number, minutes, distance, picture, places }: Props) => (
  <>
    <View style={styles.amount}>
      <Text style={styles.number}>{jobNumber(number)}</Text>
      <Text style={styles.total}>{formatAmount(total)}</Text>
      <SecondAmount amount={total} />
      {payment && (
        <View style={styles.payment}>
          <Text style={styles.note}>
            {Strings.formatString(Strings.PaymenetSuccessMessage, getPaymentModeText(read(payment.mode)))}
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

/** A titled part of a past job. */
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
  part: { gap: SizeScale.size12, padding: SizeScale.size16 },
  band: { height: PICTURE_HEIGHT, backgroundColor: Colors.BlackColor200 },
  picture: { width: '100%', height: PICTURE_HEIGHT },
})
