/*
 * Draws a finished or cancelled taxi trip from the history record in the route's params. The
 * record supplies nearly everything at once, while the road picture, the tax details and the
 * wallet's part are looked up by the trip's id and fill in later. The status then decides whether
 * there is a receipt at all, and the price type decides which discount it names. `PastJobScreen`
 * frames the summary, the other details and the receipt, in that order.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import { StyleSheet, Text } from 'react-native'
import {
  PRICE_CALCULATION_TYPE_MANUAL,
  STATUS_CANCEL_ARRAY,
  TRIP_TYPE_NORMAL,
} from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { FareRow, RowIfAny } from '#/jobs/Fare/FareRow'
import { Fact } from '#/jobs/JobLists/JobCard'
import { PastJobScreen, PastJobSummary, Section } from '#/jobs/PastJob/PastJob'
import { dateAndTime, useRoadPicture, useWalletPart } from '#/jobs/PastJob/pastJobLookUps'
import { MeasuredRows, OtherCharges, Receipt } from '#/jobs/PastJob/Receipt'
import { useTaxDetails } from '#/jobs/TripEnd/useTaxDetails'
import { toNumber } from '#/live/fare/fareParts'
import { tripApi } from '#/net/clients/tripApi'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'
import { TipView } from './TipView'

/** A past taxi trip with its receipt. */
export function TripDetail({ route }: StackScreenProps<RouteParams, 'TripDetail'>) {
  const trip = route.params.model.tripHistoryModel
  const { trip_request_id: id, trip_basic_info: basics, payment_info: payment } = trip
  // A record without a fare gives an empty object, so the rows below get undefined amounts instead
  // of throwing.
  const fare = trip.fare_info ?? {}
  // Read once per render without a subscription, so a change of the company's settings does not
  // redraw this screen by itself.
  const config = store.getState().session.company_config?.trip_config

  // Until the looked-up picture is there, the summary uses the record's own `trip_image`. If the
  // record names none, no picture is shown, whatever the look-up returns.
  const tripImage = useRoadPicture(id, tripApi.getTripImage)
  const taxDetailsList = useTaxDetails(id, tripApi.getTaxDetailsList)
  // The record names the wallet but not how much it paid, so the receipt needs this to split the
  // total. With a total of 100 and 30 from the wallet, 70 is shown as cash.
  const amountDeductedFromWallet = useWalletPart(id, trip.passenger_id, payment?.wallet_id)

  // `includes` compares without conversion, so a status that came as text must become a number
  // first. A cancelled trip shows neither the way of payment nor a receipt.
  const isCancelled = STATUS_CANCEL_ARRAY.includes(toNumber(basics?.trip_status))
  // Chooses only the discount that is shown. With `discount` 20 and `promocode_discount` 15, a
  // manual trip shows 20 and any other 15, or 0 if there is no promotional one. The receipt gets
  // the full `discount` either way, as its sums depend on it.
  const isManual = toNumber(fare.price_type) === PRICE_CALCULATION_TYPE_MANUAL

  // Tip and booking fee each need an explicit 'Y' in the settings, so without settings both stay
  // hidden. The surge line needs a factor above 1: 1.5 gives "x1.5", while 1 or no factor gives
  // nothing. Charges marked as transaction charges are filtered out before they reach the
  // receipt's rows.
  return (
    <PastJobScreen jobId={id} tripType={TRIP_TYPE_NORMAL}>
      <PastJobSummary
        total={fare.final_trip_fare}
        payment={isCancelled ? undefined : { mode: payment?.payment_mode, walletId: payment?.wallet_id }}
        number={basics?.trip_number}
        minutes={trip.time_info?.trip_time}
        distance={trip.distance_info?.trip_distance}
        picture={basics?.trip_image && (tripImage ?? basics.trip_image)}
        places={trip.location_info}
      />
      <Section title={Strings.otherDetailTitle}>
        <Fact label={Strings.DateTimeTitle} value={dateAndTime(trip.request_time, { between: ' - ' })} />
        <Fact label={Strings.vehicleType} value={trip.trip_vehicle_type?.vehicle_type_name} />
        <Fact label={Strings.TripTypeTitle} value={Strings.lblNormal} />
        {config?.tip_enabled === 'Y' && <TipView tripId={id} />}
      </Section>
      {!isCancelled && (
        <Receipt
          priceType={fare.price_type}
          total={fare.final_trip_fare}
          gross={fare.gross_trip_fare}
          bookingFee={fare.company_commission}
          hidesBookingFee={config?.booking_fee !== 'Y'}
          extraCharges={fare.trip_extracharge_amount}
          tax={fare.tax}
          taxDetailsList={taxDetailsList}
          tolls={fare.tolls_fare}
          discount={fare.discount}
          shownDiscount={isManual ? fare.discount : (fare.promocode_discount ?? 0)}
          additionalDiscount={fare.additional_discount}
          amountDeductedFromWallet={amountDeductedFromWallet}
          paymentMode={payment?.payment_mode}
        >
          {toNumber(fare.surge_multiplier) > 1 && (
            <Text
              role="listitem"
              style={styles.surge}
            >{`${Strings.surgeApplied} x${fare.surge_multiplier}`}</Text>
          )}
          <MeasuredRows {...fare} />
          <FareRow label={Strings.waitingTimeCharge} amount={fare.waiting_time_fare} />
          <FareRow label={Strings.extraCharges} amount={fare.trip_extracharge_amount} />
          <RowIfAny label={Strings.extraSurgePrice} amount={fare.surge_fare} />
          <OtherCharges
            charges={fare.other_charges?.filter(charge => charge.transaction_charge !== 'Y') ?? []}
          />
        </Receipt>
      )}
    </PastJobScreen>
  )
}

const styles = StyleSheet.create({ surge: textStyle('semibold', 16, Colors.RedColor900) })
