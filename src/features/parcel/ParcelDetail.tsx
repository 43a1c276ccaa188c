/*
 * Shows a finished or cancelled parcel job from the record that came with the route, while the
 * road picture is looked up by the job's id. The charges are settled once, and the same total goes
 * to the summary and to the receipt so that the two agree. The final status decides which proofs
 * appear, how they are titled, and whether a payment is shown.
 */
import {
  PARCEL_STATUS_REPLACE_COMPLETE,
  PARCEL_STATUS_RETURN_COMPLETE,
  STATUS_CANCEL_ARRAY,
  STATUS_COMPLETED,
  TRIP_TYPE_PARCEL_DELIVERY,
} from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { ParcelHistoryRecord } from '#/core/records/parcel'
import { DeliveryReceipt, ProofBlock } from '#/jobs/Delivery/PastDelivery'
import { Fact } from '#/jobs/JobLists/JobCard'
import { PastJobScreen, PastJobSummary, Section } from '#/jobs/PastJob/PastJob'
import { dateAndTime, useRoadPicture } from '#/jobs/PastJob/pastJobLookUps'
import { OtherCharges } from '#/jobs/PastJob/Receipt'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { jobNumber } from '#/rules/tripTexts'
import { type StringKey, Strings } from '#/strings/Strings'
import { settleCharges } from './charges'
import { hasSize, PackageSize } from './ParcelPieces'

/**
 * `phase` is more than a label: it is the prefix of the proof fields. 'pickup' leads to
 * pickup_image, pickup_signature and pickup_notes, so renaming a phase breaks those lookups.
 */
type Captions = { phase: 'pickup' | 'dropoff'; title: StringKey; notes: StringKey }

/**
 * The pickup title is the same for each outcome in the table; only the caption of the notes
 * differs.
 */
const pickup = (notes: StringKey): Captions => ({ phase: 'pickup', title: 'pickUpConfirmation', notes })
/**
 * A drop-off needs its own title too, since the parcel may have been delivered, replaced or
 * returned.
 */
const dropoff = (title: StringKey, notes: StringKey): Captions => ({ phase: 'dropoff', title, notes })

/** The titles of the two proofs, by how the job ended. */
const PROOFS: { readonly [status: number]: readonly Captions[] | undefined } = {
  [STATUS_COMPLETED]: [pickup('parcelPickUpNotes'), dropoff('parcelConfirmation', 'parcelDropOffNotes')],
  [PARCEL_STATUS_REPLACE_COMPLETE]: [
    pickup('parcelReplaceNotes'),
    dropoff('parcelReplaceConfirm', 'parcelReplaceNotes'),
  ],
  [PARCEL_STATUS_RETURN_COMPLETE]: [
    pickup('parcelPickUpNotes'),
    dropoff('parcelReturnConfirm', 'parcelReturnNotes'),
  ],
}

/**
 * A status without an entry in PROOFS gives undefined, and React draws nothing. With an entry,
 * both blocks are drawn even if the record has no proofs; their photo, signature and text are then
 * undefined.
 */
const Proofs = ({ parcel_status, parcel_basic_info: proofs }: ParcelHistoryRecord) =>
  PROOFS[Number(parcel_status)]?.map(({ phase, title, notes }) => (
    <ProofBlock
      key={phase}
      title={Strings[title]}
      placeholder={Images.ic_parcel_icon}
      photo={proofs?.[`${phase}_image`]}
      signature={proofs?.[`${phase}_signature`]}
      notes={{ caption: Strings[notes], text: proofs?.[`${phase}_notes`] }}
    />
  ))

/** A past parcel job with its proofs and its receipt. */
export function ParcelDetail({ route }: { route: { params: RouteParams['ParcelDetail'] } }) {
  const job = route.params.model.tripHistoryModel
  const { parcel_request_id: id = '', payment_mode, package_info } = job
  // The empty object lets a job without fare details reach the receipt, with its single charges
  // undefined.
  const fare = job.fare_info ?? {}
  // `listed` holds the charges for the receipt's own lines. Take the total from here rather than
  // from final_parcel_fare, or the summary and the receipt could differ from the settled sum.
  const { total, listed } = settleCharges(fare.final_parcel_fare, fare.other_charges, payment_mode)
  const vehicleType = job.parcel_vehicle_type?.vehicle_type_name
  const tripImage = useRoadPicture(id, ParcelTripApi.getTripImage)
  // `includes` compares strictly, so the status is turned into a number first; a status sent as
  // text would otherwise miss the cancelled ones and show a payment. The vehicle type is left out
  // when empty, and the package size when `hasSize` says no.
  return (
    <PastJobScreen jobId={id} tripType={TRIP_TYPE_PARCEL_DELIVERY}>
      <PastJobSummary
        total={total}
        payment={STATUS_CANCEL_ARRAY.includes(Number(job.parcel_status)) ? undefined : { mode: payment_mode }}
        minutes={job.time_info?.parcel_time}
        distance={job.distance_info?.parcel_distance}
        picture={tripImage}
        places={job.location_info}
      />
      <Proofs {...job} />
      <Section title={Strings.otherDetailTitle}>
        <Fact label={Strings.DateTimeTitle} value={dateAndTime(job.request_time)} />
        {!!vehicleType && <Fact label={Strings.vehicleType} value={vehicleType} />}
        <Fact label={Strings.TripTypeTitle} value={Strings.lblParcel} />
        <Fact label={Strings.package} value={package_info?.package_type} />
        {hasSize(package_info) && <PackageSize details={package_info} />}
        <Fact label={Strings.TripNumber} value={jobNumber(job.parcel_number)} />
      </Section>
      <DeliveryReceipt
        fare={fare}
        total={total}
        waitingCharge={fare.waiting_time_fare}
        extraCharges={fare.parcel_extracharge_amount}
      >
        <OtherCharges charges={listed} />
      </DeliveryReceipt>
    </PastJobScreen>
  )
}
