/*
 * Shows what the driver may look up about a trip, from the contact buttons down to the cancel
 * button. Rows depend on the trip's own values, on the company's settings and on the edition, and
 * a service adds its own through `children`. The session is read straight from the store while
 * rendering, without a subscription, so a changed setting shows only when something else renders
 * this again.
 */
import type { ReactNode } from 'react'
import { StyleSheet, Text } from 'react-native'
import { PAYMENT_MODE, PAYMENT_MODE_IMAGE, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { isWallet } from '#/config/codes/paymentCodes'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import type { TripRecord } from '#/core/records/taxi'
import { store } from '#/core/store/store'
import { ContactButtons } from '#/jobs/OnTrip/ContactButtons'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { ReadMore } from '#/ui/ReadMore'
import { TripAddressView } from '#/ui/TripAddressView'
import { textStyle } from '#/ui/textStyle'
import { contactNumber, onChatClicked } from './contact'

type Props = {
  trip: TripRecord
  vehicleType?: string
  /** The service's own rows, after the trip's number. */
  children?: ReactNode
  /** The phone number for text messages. By default it is that of the person whom the driver picks up. */
  messageNumber?: string
  /** The text between the way of payment and the wallet that pays a part. */
  plus?: string
  /** Whether the price stands above the vehicle type. */
  isPriceFirst?: boolean
  onCancelTrip: () => void
}

/**
 * The wallet is added to the label only if `isWallet` accepts `wallet_id`. The parts are joined as
 * they are, so `plus` must bring its own spaces: with the texts 'Cash' and 'Wallet', the default '
 * + ' gives 'Cash + Wallet'.
 */
function PriceRow({ payment_mode, wallet_id, est_trip_amount, plus }: TripRecord & { plus: string }) {
  const mode = Number(payment_mode)
  return (
    <InfoRow
      icon={PAYMENT_MODE_IMAGE(mode)}
      label={PAYMENT_MODE(mode) + (isWallet(wallet_id) ? plus + Strings.Wallet : '')}
      value={formatAmount(est_trip_amount)}
    >
      {store.getState().session.secondary_company_currency && (
        <Text style={styles.second}>{formateAmountByCurrencyExchageRate(est_trip_amount)}</Text>
      )}
    </InfoRow>
  )
}

/** The details of a trip, and the buttons that the driver rarely needs. */
export function TripDetails({
  trip,
  vehicleType,
  children,
  messageNumber = contactNumber(trip),
  plus = ' + ',
  isPriceFirst,
  onCancelTrip,
}: Props) {
  // Only an exact 'N' hides the price. Without a company config, or with another value, it shows.
  const hidePrice = store.getState().session.company_config?.trip_config.display_ongoing_trip_fare === 'N'
  const { trip_notes, no_of_passenger, trip_luggage } = trip
  // Built once and placed at one of two spots below, as `isPriceFirst` tells. A manual trip has no
  // price row whatever the setting; `price` is then `false`, which React renders as nothing.
  const price = Number(trip.is_manual) !== 1 && !hidePrice && <PriceRow {...trip} plus={plus} />
  // The two counts are tested differently. No passengers, 0 or missing, leaves the row out, while
  // luggage is compared with null, so 0 pieces still get a row where the edition shows luggage.
  // Chat needs a user on the trip, and cancelling is offered until the status is
  // `STATUS_IN_PROGRESS`.
  return (
    <>
      <ContactButtons onChat={trip.user ? () => onChatClicked(trip) : undefined} number={messageNumber} />
      <TripAddressView
        fromAddress={trip.pickup_location}
        toAddress={trip.dropoff_location}
        wayPoints={trip.way_points}
      />
      {!!trip_notes && (
        <ReadMore numberOfLines={3} style={styles.notes}>
          {[Strings.Notes, trip_notes].join(' : ')}
        </ReadMore>
      )}
      {isPriceFirst && price}
      {!!vehicleType && (
        <InfoRow icon={Images.ic_CarBlueIcon} label={Strings.vehicleType} value={vehicleType} />
      )}
      {!isPriceFirst && price}
      <InfoRow icon={Images.ic_new_trip_icon} label={Strings.TRIPID} value={jobNumber(trip.trip_number)} />
      {children}
      {!!Number(no_of_passenger) && (
        <InfoRow
          icon={Images.ic_PersonBlackIcon}
          label={Strings.No_of_passengers}
          value={Number(no_of_passenger)}
        />
      )}
      {EditionConfig.showLuggaggeOnTrip && trip_luggage != null && (
        <InfoRow icon={Images.ic_Luggage} label={Strings.luggage} value={trip_luggage} />
      )}
      {Number(trip.trip_status) !== STATUS_IN_PROGRESS && (
        <Button bordered title={Strings.canceltripbtntitle} onPress={onCancelTrip} />
      )}
    </>
  )
}

const styles = StyleSheet.create({
  notes: textStyle('bold', 17),
  second: { color: Colors.BlackColor700, fontFamily: Fonts.name.regular, fontSize: Fonts.size._16px },
})
