/*
 * Shows one finished or cancelled cargo job from the record passed in the route; apart from the
 * road picture, the details here come from that record. The status decides what appears: photos of
 * pickup and drop-off only for a completed job, the payment mode only for one that was not
 * cancelled. The summary and the receipt take the same final fare, so their totals agree.
 */
import { STATUS_CANCEL_ARRAY, STATUS_COMPLETED, TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { DeliveryReceipt, ProofBlock } from '#/jobs/Delivery/PastDelivery'
import { Fact } from '#/jobs/JobLists/JobCard'
import { PastJobScreen, PastJobSummary, Section } from '#/jobs/PastJob/PastJob'
import { dateAndTime, useRoadPicture } from '#/jobs/PastJob/pastJobLookUps'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'

/** A past cargo job with its photos and its receipt. */
export function CargoDetail({ route }: { route: { params: RouteParams['CargoDetail'] } }) {
  const job = route.params.model.tripHistoryModel
  // The id falls back to an empty string, while the photos may be missing altogether; hence the
  // optional access further down.
  const { cargo_request_id: id = '', cargo_basic_info: photos } = job
  // With no fare in the record, the empty object lets summary and receipt render with undefined
  // amounts instead of failing.
  const fare = job.fare_info ?? {}
  // Made a number because the comparisons below are strict: '5' would not equal 5. A missing
  // status becomes NaN, which equals no status, so the photos stay out.
  const status = Number(job.cargo_status)
  const placeholder = Images.ic_cargo_icon
  const tripImage = useRoadPicture(id, CargoTripApi.getTripImage)
  return (
    <PastJobScreen jobId={id} tripType={TRIP_TYPE_CARGO}>
      <PastJobSummary
        total={fare.final_cargo_fare}
        payment={STATUS_CANCEL_ARRAY.includes(status) ? undefined : { mode: job.payment_mode }}
        minutes={job.time_info?.cargo_time}
        distance={job.distance_info?.cargo_distance}
        picture={tripImage}
        places={job.location_info}
      />
      {status === STATUS_COMPLETED && (
        <>
          <ProofBlock title={Strings.cargoSent} placeholder={placeholder} photo={photos?.pickup_image} />
          <ProofBlock title={Strings.cargoReceived} placeholder={placeholder} photo={photos?.dropoff_image} />
        </>
      )}
      <Section title={Strings.otherDetailTitle}>
        <Fact label={Strings.DateTimeTitle} value={dateAndTime(job.request_time, { timeFormat: 'h:mma' })} />
        <Fact label={Strings.vehicleType} value={job.cargo_vehicle_type?.vehicle_type_name} />
        <Fact label={Strings.TripTypeTitle} value={Strings.lblCargo} />
        <Fact label={Strings.TripNumber} value={jobNumber(job.cargo_number)} />
      </Section>
      <DeliveryReceipt
        fare={fare}
        total={fare.final_cargo_fare}
        extraCharges={fare.cargo_extracharge_amount}
      />
    </PastJobScreen>
  )
}
