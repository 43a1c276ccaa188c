/*
 * Builds the closing screen of a delivery inside the frame of TripEndScreen, whose button leads to
 * onDone. The fare decides what stands on top: loaded data gives the amount, a failed load gives a
 * row that can call fare.reload, and until either happens the place stays empty. Below it come the
 * tip, the description and whatever the caller adds, in that order.
 */
import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { NavigationService } from '#/app/core/navigation/NavigationService'
import type { Id } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Utils } from '#/config/resources/Utils'
import { Strings } from '#/strings/Strings'
import { ImageButton } from '#/ui/buttons/ImageButton'
import type { Loaded } from '#/ui/screen/useLoaded'
import { textStyle } from '#/ui/textStyle'
import { TripEndScreen } from '../TripEnd/TripEndScreen'
import { UnreadAmount } from '../TripEnd/UnreadAmount'

type Props = {
  /**
   * While undefined, the title is formatted with an empty text in its place.
   */
  number: Id | undefined
  fare: Loaded<FareBreakdown>
  /** Stands beneath the amount. */
  tip?: ReactNode
  description: string
  onDone: () => void
  children?: ReactNode
}

/**
 * Drawn only once the fare has data. The info button passes that same object on to the breakdown
 * screen, so both show figures from one load.
 */
const Amount = ({ fare }: { fare: FareBreakdown }) => (
  <View role="group" aria-label={Strings.FareCash} style={styles.card}>
    <Text style={styles.amount}>{Utils.formatAmount(fare.totalAmount)}</Text>
    <ImageButton
      aria-label={Strings.FareBreakdown}
      source={Images.ic_InfoTokenBlueIcon}
      style={styles.info}
      containerStyle={styles.infoTouch}
      onPress={() => NavigationService.navigate('FareBreakdownView', fare)}
    />
  </View>
)

/** The last screen of a delivery. */
export const DeliveryEnd = ({ number, fare, tip, description, onDone, children }: Props) => (
  <TripEndScreen
    title={Strings.formatString(Strings.delivery_no, number ?? '')}
    buttonTitle={Strings.delivered}
    onDone={onDone}
  >
    {fare.data && <Amount fare={fare.data} />}
    {fare.status === 'failed' && (
      <UnreadAmount label={Strings.FareCash} unread={Strings.totalTripAmount} onRetry={fare.reload} />
    )}
    {tip}
    <Text style={styles.description}>{description}</Text>
    {children}
  </TripEndScreen>
)

/**
 * In amount, fontSize has to follow the spread, or the size set by textStyle would win. flexShrink
 * lets a long amount give way to the info button beside it.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    padding: SizeScale.size16,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.BlackColor100,
  },
  amount: { flexShrink: 1, ...textStyle('bold', 28, Colors.Defaultblack), fontSize: SizeScale.size40 },
  info: { width: 24, height: 24 },
  infoTouch: { padding: SizeScale.size12 },
  description: { ...textStyle('medium', 17), textAlign: 'center' },
})
