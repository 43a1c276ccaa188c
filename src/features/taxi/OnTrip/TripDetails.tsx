/*
 * Lays out the trip's secondary facts under the contact buttons, leaving out rows that have
 * nothing to show. It keeps no state: values come from the trip record and props, except the
 * secondary currency, which PriceRow reads from the store. Chat, messages and cancelling are
 * passed on to helpers or to the caller's callback.
 */
import { StyleSheet, Text, View } from 'react-native'
import type { TripRecord } from '#/app/core/records/taxi'
import { store } from '#/app/core/store/store'
import { PAYMENT_MODE, PAYMENT_MODE_IMAGE, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Utils } from '#/config/resources/Utils'
import { InfoRow } from '#/features/jobs/OnTrip/InfoRow'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { TripAddressView } from '#/ui/TripAddressView'
import { textStyle } from '#/ui/textStyle'
import { contactNumber } from './contact'
import { onChatClicked } from './sideActions'

/**
 * An empty vehicleType drops its row. hidePrice removes the price whatever the trip says, and
 * onCancelTrip runs directly on the press, so any confirmation is up to the caller.
 */
type Props = { trip: TripRecord; vehicleType: string; hidePrice: boolean; onCancelTrip: () => void }

/**
 * The store is read while rendering, without a subscription, so a change of the secondary currency
 * shows only at the next render. The second amount is derived from the same estimate as the first.
 */
function PriceRow({ payment_mode, wallet_id, est_trip_amount }: TripRecord) {
  const mode = Number(payment_mode)
  // A wallet id adds the wallet's name to the label of the main payment mode, joined by a plus
  // sign.
  return (
    <InfoRow
      icon={PAYMENT_MODE_IMAGE(mode)}
      label={PAYMENT_MODE(mode) + (wallet_id ? `+${Strings.Wallet}` : '')}
      value={Utils.formatAmount(est_trip_amount)}
    >
      {store.getState().session.secondary_company_currency && (
        <Text style={styles.second}>{Utils.formateAmountByCurrencyExchageRate(est_trip_amount)}</Text>
      )}
    </InfoRow>
  )
}

/** All that the driver may want to know of the trip, and what he rarely does. */
export function TripDetails({ trip, vehicleType, hidePrice, onCancelTrip }: Props) {
  const { trip_notes, no_of_passenger, trip_luggage } = trip
  // The double negations matter: React Native fails on a bare string or number outside Text, so ''
  // or 0 must become false first. A passenger count of '0' therefore hides its row, while luggage
  // is tested against null and still shows 0. The price needs both a trip that isn't manual and
  // hidePrice unset; a missing is_manual counts as not manual. Cancelling is offered in every
  // status but in progress.
  return (
    <>
      {trip.user && (
        <View style={styles.buttons}>
          <Button
            bordered
            title={Strings.btnchat}
            style={styles.button}
            onPress={() => onChatClicked(trip)}
          />
          <Button
            bordered
            title={Strings.btnMessage}
            style={styles.button}
            onPress={() => Utils.openSmsApp(contactNumber(trip))}
          />
        </View>
      )}
      <TripAddressView
        fromAddress={trip.pickup_location}
        toAddress={trip.dropoff_location}
        wayPoints={trip.way_points}
      />
      {!!trip_notes && (
        <Text numberOfLines={3} style={styles.notes}>
          {Strings.Notes} : {trip_notes}
        </Text>
      )}
      {!!vehicleType && (
        <InfoRow icon={Images.ic_CarBlueIcon} label={Strings.vehicleType} value={vehicleType} />
      )}
      {Number(trip.is_manual) !== 1 && !hidePrice && <PriceRow {...trip} />}
      <InfoRow label={Strings.TRIPID} value={`#${trip.trip_number ?? ''}`} />
      {!!Number(no_of_passenger) && (
        <InfoRow label={Strings.No_of_passengers} value={Number(no_of_passenger)} />
      )}
      {EditionConfig.showLuggaggeOnTrip && trip_luggage != null && (
        <InfoRow label={Strings.luggage} value={trip_luggage} />
      )}
      {Number(trip.trip_status) !== STATUS_IN_PROGRESS && (
        <Button bordered title={Strings.canceltripbtntitle} onPress={onCancelTrip} />
      )}
    </>
  )
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: SizeScale.size16 },
  button: { flex: 1 },
  notes: textStyle('bold', 17),
  second: { color: Colors.BlackColor700, fontFamily: Fonts.name.regular, fontSize: Fonts.size._16px },
})
