import { EventBus } from '#/app/core/EventBus'
import type { RentalBroadcastJob } from '#/app/core/records/rental'
import { store } from '#/app/core/store/store'
import { STATUS_ACCEPTED, TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import { Utils } from '#/config/resources/Utils'
import { Fact, JobCard, PaymentFact } from '#/features/jobs/JobLists/JobCard'
import { JobList } from '#/features/jobs/JobLists/JobList'
import { takeListedJob } from '#/features/jobs/JobLists/takeListedJob'
import { useVehicleTypeNames } from '#/features/jobs/vehicleTypeNames'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { type PageSource, pageOf, usePagedList } from '#/ui/lists/usePagedList'
import { TripAddressView } from '#/ui/TripAddressView'
import { isScheduled } from '../rentalService'

const driverId = () => store.getState().session.user?.id ?? ''

const newJobs: PageSource<RentalBroadcastJob> = {
  async ask({ start, limit }, onSuccess, onError) {
    const vehicle_type_id = await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_RENTAL)
    rentalTripApi.getRentalUpcomingJobsAPI(
      { user_id: driverId(), start, limit, vehicle_type_id },
      reply => onSuccess(pageOf(reply?.broadcast_trips, reply?.is_last)),
      onError,
    )
  },
  idOf: ({ id }) => id,
}

function accept(job: RentalBroadcastJob, reload: () => void): void {
  const user_id = job.passenger_details?.id ?? job.user_id
  takeListedJob({
    id: job.id,
    type: TRIP_TYPE_RENTAL,
    isScheduled: isScheduled(job),
    accept: (...answers) =>
      rentalTripApi.updateTripStatus(
        { _path: job.id, trip_status: STATUS_ACCEPTED, driver_id: driverId(), user_id, is_schedule: 1 },
        ...answers,
      ),
    onScheduled() {
      reload()
      EventBus.post('RTacceptRequest', {})
    },
  })
}

/** The rentals that are open to the driver, immediate and scheduled. */
export function RentalNewJobs() {
  const list = usePagedList(newJobs)
  const nameOf = useVehicleTypeNames(list.rows.map(job => job.vehicle_type_id))
  return (
    <JobList list={list} empty={Strings.noUpcomingTripsTitle}>
      {job => (
        <JobCard label={`#${job.trip_number}`}>
          <TripAddressView fromAddress={job.pickup_location} toAddress={job.dropoff_location} />
          <Fact label={Utils.formatDate(job.trip_request_time)} value={Utils.formatAmount(job.trip_fare)} />
          <PaymentFact {...job} label={Strings.TRIPID} />
          <Fact label={Strings.vehicleType} value={nameOf(job.vehicle_type_id)} />
          <Button title={Strings.btnAcceptRequest} onPress={() => accept(job, list.reload)} />
        </JobCard>
      )}
    </JobList>
  )
}
