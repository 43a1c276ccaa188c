/*
 * Shows a past rental with its places, facts and receipt. `RentalTripDetail` loads the record by
 * its id, and `WhenLoaded` draws `RentalTripDetailUI` once the record is there. The picture of the
 * road is looked up separately and handed down, so it can arrive before or after the record. The
 * wallet's part is asked for by the inner component, since it needs fields of the loaded trip.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import { useCallback } from 'react'
import { STATUS_CANCEL_ARRAY, TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { RentalHistoryDetail } from '#/core/records/rental'
import { store } from '#/core/store/store'
import { listedCharges } from '#/features/rental/rentalService'
import { FareRow, RowIfAny } from '#/jobs/Fare/FareRow'
import { Fact } from '#/jobs/JobLists/JobCard'
import { PastJobScreen, PastJobSummary, Section } from '#/jobs/PastJob/PastJob'
import { dateAndTime, useRoadPicture, useWalletPart } from '#/jobs/PastJob/pastJobLookUps'
import { OtherCharges, Receipt } from '#/jobs/PastJob/Receipt'
import { toNumber } from '#/live/fare/fareParts'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'

/**
 * Draws the loaded record. A reply without `fare_details` gives an empty object, so the amounts
 * below are undefined and reading them does not throw.
 */
function RentalTripDetailUI({
  trip,
  fare_details: fare = {},
  vehicle_type,
  tripImage,
}: RentalHistoryDetail & { tripImage?: string }) {
  // As a hook this has to run on every draw, so it stands before the check for a cancelled rental
  // and is called for those too. The user's id is read from the store directly, so a later change
  // of the session does not by itself redraw this part.
  const amountDeductedFromWallet = useWalletPart(
    trip.trip_id ?? '',
    store.getState().session.user?.id,
    trip.wallet_id,
  )
  // The status is converted first because `includes` compares strictly: '5' would not be found in
  // a list that holds the number 5.
  const isCancelled = STATUS_CANCEL_ARRAY.includes(toNumber(trip.status))
  // Either place may be missing, as the drop-off is in an open-ended rental. Its address is then
  // undefined.
  const { pickup_location, dropoff_location } = trip.locations ?? {}
  // A cancelled rental keeps its summary and facts but shows neither a payment mode nor a receipt.
  // The picture in the record comes first; `||` also passes over an empty text, so the one looked
  // up separately takes its place.
  return (
    <>
      <PastJobSummary
        total={fare.total_fare}
        payment={isCancelled ? undefined : { mode: trip.payment_mode }}
        minutes={fare.trip_duration}
        distance={fare.trip_distance}
        picture={trip.image || tripImage}
        places={{ pickup_location: pickup_location?.address, dropoff_location: dropoff_location?.address }}
      />
      <Section title={Strings.otherDetailTitle}>
        <Fact label={Strings.DateTimeTitle} value={dateAndTime(trip.request_time, { isUnix: true })} />
        {!!vehicle_type?.vehicle_type_title && (
          <Fact label={Strings.vehicleType} value={vehicle_type.vehicle_type_title} />
        )}
        <Fact label={Strings.TripTypeTitle} value={Strings.lblRental} />
        <Fact label={Strings.TripNumber} value={jobNumber(trip.trip_number)} />
      </Section>
      {!isCancelled && (
        <Receipt
          priceType={fare.price_type}
          total={fare.total_fare}
          gross={fare.gross_trip_fare}
          bookingFee={fare.company_commission}
          extraCharges={fare.trip_extracharge_amount}
          tax={fare.tax_amount}
          tolls={fare.tolls_amount}
          discount={fare.discount}
          amountDeductedFromWallet={amountDeductedFromWallet}
          paymentMode={trip.payment_mode}
        >
          <FareRow label={Strings.package_fare} amount={fare.package_fare} />
          <FareRow label={Strings.extra_distance} amount={fare.trip_extra_km_amount} />
          <FareRow label={Strings.extra_time} amount={fare.trip_extra_min_amount} />
          <FareRow label={Strings.extraCharges} amount={fare.trip_extracharge_amount} />
          <RowIfAny label={Strings.extraSurgePrice} amount={fare.surge_flat} />
          <OtherCharges charges={listedCharges(fare)} />
        </Receipt>
      )}
    </>
  )
}

/** A past rental with its receipt. */
export function RentalTripDetail({ route }: StackScreenProps<RouteParams, 'RentalTripDetail'>) {
  const { id } = route.params.model.tripHistoryModel
  const tripImage = useRoadPicture(id, rentalTripApi.getTripImage)
  // The callback stays the same function until `id` changes, so a redraw, for instance when the
  // picture arrives, hands `useLoaded` nothing new.
  const load = useCallback<Load<RentalHistoryDetail>>(
    (onSuccess, onError) => {
      // Both kinds of failure end here, so the driver sees a message and the loader also learns
      // that the attempt is over.
      function fail(message: string): void {
        showErrorToast(message)
        onError()
      }
      // An answer without a trip counts as a failure, as there would be nothing to draw. Naming
      // `trip` again after the spread tells the type checker that it is present, which the check
      // on `reply.trip` alone does not do for the spread object.
      rentalTripApi.getRentalTripHistoryDetails(
        { trip_id: id },
        reply =>
          reply?.trip ? onSuccess({ ...reply, trip: reply.trip }) : fail(Strings.something_went_wrong),
        fail,
      )
    },
    [id],
  )
  return (
    <PastJobScreen jobId={id} tripType={TRIP_TYPE_RENTAL}>
      <WhenLoaded loaded={useLoaded(load)}>
        {detail => <RentalTripDetailUI {...detail} tripImage={tripImage} />}
      </WhenLoaded>
    </PastJobScreen>
  )
}
