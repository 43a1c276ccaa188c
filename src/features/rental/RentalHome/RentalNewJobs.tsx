/*
 * Lists the rentals that the driver may take, page by page, each with a button to accept it. A
 * press hands the job, together with the list it came from, to the shared routine for taking open
 * jobs, which gets the rental call and the follow-up as callbacks. The names of vehicle types are
 * looked up apart from the jobs, because a job carries only the id of its type.
 */
import { STATUS_ACCEPTED, TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import type { RentalBroadcastJob } from '#/core/records/rental'
import { Fact, JobCard, PaymentFact } from '#/jobs/JobLists/JobCard'
import { JobList } from '#/jobs/JobLists/JobList'
import { jobSource, signedInDriver, typeFor } from '#/jobs/JobLists/jobSource'
import { takeOpenJob, useAcceptButtons } from '#/jobs/JobLists/takeOpenJob'
import { useVehicleTypeNames } from '#/jobs/vehicleTypeNames'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { formatAmount } from '#/rules/amounts'
import { formatDate } from '#/rules/dates'
import { isForLater } from '#/rules/isForLater'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { type PagedRows, usePagedList } from '#/ui/lists/usePagedList'
import { TripAddressView } from '#/ui/TripAddressView'

/**
 * The shared source speaks of `driver_id`, but this call wants the same value as `user_id`. The
 * other page fields pass through unchanged.
 */
const newJobs = jobSource(
  ({ driver_id: user_id, ...page }, ...answers) =>
    rentalTripApi.getRentalUpcomingJobsAPI({ user_id, ...page }, ...answers),
  ({ broadcast_trips }: { broadcast_trips?: RentalBroadcastJob[]; is_last?: 'Y' | 'N' }) => broadcast_trips,
  { findType: typeFor(TRIP_TYPE_RENTAL) },
)

function accept(job: RentalBroadcastJob, list: PagedRows<RentalBroadcastJob>): void {
  // Here `user_id` is the passenger, unlike in the request for the list, where it is the driver.
  // The job's own field serves only when the passenger's details or their id are missing.
  const user_id = job.passenger_details?.id ?? job.user_id
  takeOpenJob({
    id: job.id,
    type: TRIP_TYPE_RENTAL,
    number: job.trip_number,
    isScheduled: isForLater(job),
    list,
    // The call is wrapped in a function so that `takeOpenJob` decides when it is sent and supplies
    // the callbacks for its outcome.
    accept: (...answers) =>
      rentalTripApi.updateTripStatus(
        { _path: job.id, trip_status: STATUS_ACCEPTED, driver_id: signedInDriver(), user_id, is_schedule: 1 },
        ...answers,
      ),
    // The list of taken rentals reloads on this event, so the new booking appears there without a
    // manual refresh.
    onScheduled: () => EventBus.post('RTacceptRequest', {}),
  })
}

/** The rentals that are open to the driver, immediate and scheduled. */
export function RentalNewJobs() {
  const list = usePagedList(newJobs)
  // One lookup covers the types of all loaded rows, and each card then asks `nameOf` for its own.
  const nameOf = useVehicleTypeNames(list.rows.map(job => job.vehicle_type_id))
  const acceptButton = useAcceptButtons(TRIP_TYPE_RENTAL)
  return (
    <JobList list={list} empty={Strings.noUpcomingTripsTitle}>
      {job => (
        <JobCard label={jobNumber(job.trip_number)}>
          <TripAddressView fromAddress={job.pickup_location} toAddress={job.dropoff_location} />
          <Fact label={formatDate(job.trip_request_time)} value={formatAmount(job.trip_fare)} />
          <PaymentFact {...job} label={Strings.TRIPID} />
          <Fact label={Strings.vehicleType} value={nameOf(job.vehicle_type_id)} />
          <Button
            {...acceptButton(job.id)}
            title={Strings.btnAcceptRequest}
            onPress={() => accept(job, list)}
          />
        </JobCard>
      )}
    </JobList>
  )
}
