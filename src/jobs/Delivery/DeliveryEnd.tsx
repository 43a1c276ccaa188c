/*
 * Fills TripEndScreen for a finished delivery, with the fare as its money part and the tip,
 * description and further children beneath. The fare decides what the money part shows: the total
 * once data is there, a row that can load it again after a failure, and nothing while neither
 * holds.
 */
import type { ReactNode } from 'react'
import { StyleSheet, Text } from 'react-native'
import type { Id } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { FareTotal } from '#/jobs/TripEnd/FareTotal'
import { TripEndScreen } from '#/jobs/TripEnd/TripEndScreen'
import { UnreadAmount } from '#/jobs/TripEnd/UnreadAmount'
import { Strings } from '#/strings/Strings'
import type { Loaded } from '#/ui/screen/useLoaded'
import { textStyle } from '#/ui/textStyle'

type Props = {
  /**
   * If undefined, the title is formatted with an empty text in its place, so the word 'undefined'
   * never shows.
   */
  number: Id | undefined
  fare: Loaded<FareBreakdown>
  /** Stands beneath the amount. */
  tip?: ReactNode
  description: string
  onDone: () => void
  children?: ReactNode
}

/** The last screen of a delivery. */
export const DeliveryEnd = ({ number, fare, tip, description, onDone, children }: Props) => (
  <TripEndScreen
    title={Strings.formatString(Strings.delivery_no, number ?? '')}
    buttonTitle={Strings.delivered}
    onDone={onDone}
    money={
      <>
        {fare.data && <FareTotal fare={fare.data} />}
        {fare.status === 'failed' && (
          <UnreadAmount label={Strings.FareCash} unread={Strings.totalTripAmount} onRetry={fare.reload} />
        )}
      </>
    }
  >
    {tip}
    <Text style={styles.description}>{description}</Text>
    {children}
  </TripEndScreen>
)

const styles = StyleSheet.create({
  description: { ...textStyle('medium', 17), textAlign: 'center' },
})
