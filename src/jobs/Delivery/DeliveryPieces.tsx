import type { ReactNode } from 'react'
import { StyleSheet, Text } from 'react-native'
import { useSelector } from 'react-redux'
import { phoneNumberOf } from '#/actions/calls'
import {
  PAYMENT_MODE,
  PAYMENT_MODE_IMAGE,
  STATUS_ACCEPTED,
  STATUS_ARRIVED,
  STATUS_ARRIVING,
} from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { DeliveryRecord } from '#/core/records/delivery'
import type { State } from '#/core/store/store'
import { ContactButtons } from '#/jobs/OnTrip/ContactButtons'
import { CustomerRow } from '#/jobs/OnTrip/CustomerRow'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import { StageText, WayAhead } from '#/jobs/OnTrip/PanelSummary'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { TripAddressView } from '#/ui/TripAddressView'
import { textStyle } from '#/ui/textStyle'
import { headingOf, isPaidInCash, placesOf } from './deliveryJob'

// What the panel beneath the map shows of a delivery, before its start and under way.

type JobProps = { job: DeliveryRecord; status: number }

/** What the strip of the panel says until the load is picked up. */
export type PickupTexts = { onTheWay: string; waiting: string }

export const isBeforePickup = (status: number): boolean =>
  status === STATUS_ACCEPTED || status === STATUS_ARRIVING || status === STATUS_ARRIVED

type SummaryProps = JobProps & { texts: PickupTexts; distance: number; time: number }

/** Tells in one line how far the delivery has come. */
export function DeliverySummary({ job, status, texts, distance, time }: SummaryProps) {
  if (isBeforePickup(status))
    return <StageText text={status === STATUS_ARRIVED ? texts.waiting : texts.onTheWay} />
  return job.id ? <WayAhead distance={distance} time={time} paymentMode={job.payment_mode} /> : null
}

/** The person whom the driver meets next: the sender or the recipient. */
export function PartyRow({ job, status }: JobProps) {
  const { party, role } = headingOf(job, status)
  return (
    <CustomerRow
      isLoading={!job.id}
      name={party?.full_name ?? ''}
      photo=""
      beneath={<Text style={styles.role}>{role}</Text>}
      number={phoneNumberOf(party)}
    />
  )
}

type FareProps = { job: DeliveryRecord; cashLabel?: string }

/** The estimated fare, unless the company hides it from its drivers. */
export function EstimateRow({ job, cashLabel }: FareProps) {
  const hidePrice = useSelector(
    ({ session }: State) => session.company_config?.trip_config.display_ongoing_trip_fare === 'N',
  )
  const mode = Number(job.payment_mode)
  if (hidePrice) return null
  return (
    <InfoRow
      icon={PAYMENT_MODE_IMAGE(mode)}
      label={(isPaidInCash(job) && cashLabel) || PAYMENT_MODE(mode)}
      value={formatAmount(job.est_fare)}
    />
  )
}

type DetailsProps = JobProps & {
  /** Further buttons, above the addresses. */
  actions?: ReactNode
  /** The service's own rows. */
  children: ReactNode
  onCancelTrip: () => void
}

/** The details of a delivery, and the buttons that the driver rarely needs. */
export function DeliveryDetails({ job, status, actions, children, onCancelTrip }: DetailsProps) {
  const { pickup, dropoff } = placesOf(job)
  const chat = () =>
    NavigationService.push('Chat', {
      trip: job,
      tripId: job.id,
      userId: job.user_id || job.user?.id || job.requested_by,
    })
  if (!job.id) return null
  return (
    <>
      <ContactButtons onChat={chat} number={phoneNumberOf(headingOf(job, status).party)} />
      {actions}
      <TripAddressView fromAddress={pickup.address} toAddress={dropoff.address} />
      {children}
      {isBeforePickup(status) && (
        <Button bordered title={Strings.canceldeliverybtntitle} onPress={onCancelTrip} />
      )}
    </>
  )
}

const styles = StyleSheet.create({
  role: textStyle('regular', 14, Colors.BlackColor700),
})
