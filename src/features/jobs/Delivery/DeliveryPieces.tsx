/*
 * Supplies the parts from which a delivery's panel is put together: the summary strip, the person
 * to meet, the estimate and the details with their actions. They draw from the job record, and all
 * but the estimate also from the status; the estimate alone reads the store. A job without an id
 * counts as not loaded yet, and the strip, the person and the details each allow for that.
 */
import type { ReactNode } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { NavigationService } from '#/app/core/navigation/NavigationService'
import type { DeliveryRecord } from '#/app/core/records/delivery'
import type { State } from '#/app/core/store/store'
import {
  PAYMENT_MODE,
  PAYMENT_MODE_IMAGE,
  STATUS_ACCEPTED,
  STATUS_ARRIVED,
  STATUS_ARRIVING,
} from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { Utils } from '#/config/resources/Utils'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { TripAddressView } from '#/ui/TripAddressView'
import { textStyle } from '#/ui/textStyle'
import { CustomerRow } from '../OnTrip/CustomerRow'
import { InfoRow } from '../OnTrip/InfoRow'
import { headingOf, isPaidInCash, numberOf, placesOf } from './deliveryJob'

// What the panel beneath the map shows of a delivery, before its start and under way.

type JobProps = { job: DeliveryRecord; status: number }

/** What the strip says until the load is picked up. */
export type PickupTexts = { onTheWay: string; waiting: string }

/**
 * True for these three codes only, so any other status counts as past the pickup. The strip then
 * turns to distance and time, and the cancel button disappears. A further status before the pickup
 * would have to be added here.
 */
export const isBeforePickup = (status: number): boolean =>
  status === STATUS_ACCEPTED || status === STATUS_ARRIVING || status === STATUS_ARRIVED

type SummaryProps = JobProps & { texts: PickupTexts; distance: number; time: number }

/** How far the delivery is, in one line. */
export function DeliverySummary({ job, status, texts, distance, time }: SummaryProps) {
  // These texts need nothing from the job, so they show even before it has loaded.
  if (isBeforePickup(status))
    return <Text style={styles.summary}>{status === STATUS_ARRIVED ? texts.waiting : texts.onTheWay}</Text>
  if (!job.id) return null
  // A fragment leaves the three pieces as direct children of the caller's container, which has to
  // set them in a line. The time keeps two decimals: 7.5 is written as 7.50.
  return (
    <>
      <Text style={styles.summary}>{Utils.formatDistance(distance)}</Text>
      <Image source={PAYMENT_MODE_IMAGE(Number(job.payment_mode))} style={styles.icon} />
      <Text style={styles.summary}>{Strings.formatString(Strings.timeInMin, time.toFixed(2))}</Text>
    </>
  )
}

/** Whom the driver meets next. */
export function PartyRow({ job, status }: JobProps) {
  // DeliveryDetails asks headingOf with the same job and status, so a call from here and a text
  // message from there go to the same person.
  const { party, role } = headingOf(job, status)
  return (
    <CustomerRow
      isLoading={!job.id}
      name={party?.full_name ?? ''}
      photo=""
      beneath={<Text style={styles.role}>{role}</Text>}
      onCall={() => Utils.dialCall(numberOf(party))}
    />
  )
}

/** Two outlined buttons side by side. */
export const ButtonPair = ({ buttons }: { buttons: readonly { title: string; onPress: () => void }[] }) => (
  <View style={styles.buttons}>
    {buttons.map(button => (
      <Button key={button.title} bordered style={styles.button} {...button} />
    ))}
  </View>
)

type FareProps = { job: DeliveryRecord; cashLabel?: string }

/** The estimate, where the company lets its drivers see it. */
export function EstimateRow({ job, cashLabel }: FareProps) {
  // Only an explicit 'N' hides the fare; while no company config is loaded, it shows. The selector
  // yields a boolean, so a store change redraws the row only when that answer flips.
  const hidePrice = useSelector(
    ({ session }: State) => session.company_config?.trip_config.display_ongoing_trip_fare === 'N',
  )
  const mode = Number(job.payment_mode)
  if (hidePrice) return null
  // cashLabel replaces the name of the payment mode only when the job is paid in cash and the
  // label isn't empty.
  return (
    <InfoRow
      icon={PAYMENT_MODE_IMAGE(mode)}
      label={(isPaidInCash(job) && cashLabel) || PAYMENT_MODE(mode)}
      value={Utils.formatAmount(job.est_fare)}
    />
  )
}

type DetailsProps = JobProps & {
  /** What else the driver can do, above the addresses. */
  actions?: ReactNode
  /** The service's rows of facts. */
  children: ReactNode
  onCancelTrip: () => void
}

/** All that the driver may want to know of a delivery, and what he rarely does. */
export function DeliveryDetails({ job, status, actions, children, onCancelTrip }: DetailsProps) {
  const { pickup, dropoff } = placesOf(job)
  // The first id that isn't empty or 0 wins: a user_id of 0 with a user.id of 57 opens the chat
  // with 57. requested_by is the last resort.
  const chat = () =>
    NavigationService.push('Chat', {
      trip: job,
      tripId: job.id,
      userId: job.user_id || job.user?.id || job.requested_by,
    })
  const writeMessage = () => Utils.openSmsApp(numberOf(headingOf(job, status).party))
  // Without an id there are no buttons, so neither a chat nor a cancellation can start for a job
  // that hasn't loaded.
  if (!job.id) return null
  return (
    <>
      <ButtonPair
        buttons={[
          { title: Strings.btnchat, onPress: chat },
          { title: Strings.btnMessage, onPress: writeMessage },
        ]}
      />
      {actions}
      <TripAddressView fromAddress={pickup.address} toAddress={dropoff.address} />
      {children}
      {isBeforePickup(status) && (
        <Button bordered title={Strings.canceldeliverybtntitle} onPress={onCancelTrip} />
      )}
    </>
  )
}

/**
 * Tabular digits are equally wide, which keeps the summary from jittering as its numbers change.
 */
const styles = StyleSheet.create({
  summary: { flexShrink: 1, ...textStyle('semibold', 18), fontVariant: ['tabular-nums'] },
  icon: { width: 24, height: 24 },
  role: textStyle('regular', 14, Colors.BlackColor700),
  buttons: { flexDirection: 'row', gap: SizeScale.size16 },
  button: { flex: 1 },
})
