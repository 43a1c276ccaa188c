/*
 * Compares a position fix with the pickup of the running job and, when it is near, reports the
 * arriving status to the server. A table by service type supplies the company setting, the status
 * fields and the request, so arriveAtPickup needs no branches by service. The local record changes
 * only after the server has accepted the status; an error either rereads the job or, if it was
 * cancelled, drops it and opens what comes next.
 */
import type { LocationFix } from '#/base/geo'
import {
  RIDE_ALREADY_CANCELED,
  STATUS_ARRIVING,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, rowOf } from '#/config/codes/services'
import type { JobRecord } from '#/core/records/job'
import { store } from '#/core/store/store'
import type { TripSlice } from '#/core/store/TripSlice'
import { changeJob } from '#/live/inHand/heldJobs'
import { loseJob } from '#/live/inHand/parting'
import { openWorkOrHome } from '#/live/inHand/workScreens'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import type { JobStep } from '#/net/clients/jobRows'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'
import type { GiveUp } from '#/net/request/operation'
import { hasRecord, isNear, isStillAt, rereadJob, tellOnce } from './jobChecks'
import { pickupOf } from './pickupOf'

type Answers = [onSuccess: () => void, onError: (message: string, errorCode?: number) => void]

/** How the phone tells the server of one service that the driver is near the pickup. */
type Arrival = {
  config: 'trip_config' | 'parcel_config' | 'cargo_config'
  status: Partial<JobRecord>
  tell(step: JobStep, ...answers: Answers): GiveUp | undefined
}

/**
 * One object serves both the request and the local record, so what is stored after success matches
 * what was sent.
 */
const trip = { trip_status: STATUS_ARRIVING }
const parcel = { parcel_status: STATUS_ARRIVING }
const cargo = { cargo_status: STATUS_ARRIVING }

const arrivals: ByService<Arrival | undefined> = {
  [TRIP_TYPE_NORMAL]: {
    config: 'trip_config',
    status: trip,
    // The status is spread after the step, so it would replace a field of the same name.
    tell: (step, ...answers) => tripApi.updateTripStatus({ ...step, ...trip }, ...answers),
  },
  [TRIP_TYPE_RENTAL]: {
    config: 'trip_config',
    status: trip,
    tell: (step, ...answers) => rentalTripApi.updateTripStatus({ ...step, ...trip }, ...answers),
  },
  [TRIP_TYPE_PARCEL_DELIVERY]: {
    config: 'parcel_config',
    status: parcel,
    tell: (step, ...answers) => ParcelTripApi.updateTripStatus({ ...step, ...parcel }, ...answers),
  },
  [TRIP_TYPE_CARGO]: {
    config: 'cargo_config',
    status: cargo,
    tell: (step, ...answers) => CargoTripApi.updateTripStatus({ ...step, ...cargo }, ...answers),
  },
  // For a courier, `followFoodOrder` does this.
  [TRIP_TYPE_FOOD_DELIVERY]: undefined,
}

/** Tells the server when the driver comes near the pickup. That he has arrived, he says himself by a press. */
export function arriveAtPickup(fix: LocationFix, { currentTrip, trip: job = {} }: TripSlice): void {
  const { company_config, user } = store.getState().session
  const { id, type } = currentTrip
  const arrival = rowOf(arrivals, type)
  // The session's user fills in only if the job record has no driver_id.
  const { driver_id = user?.id, user_id } = job
  // A food order ends here because its row is undefined, as does a job without an id, a driver or
  // a record.
  if (!arrival || id === undefined || driver_id === undefined || !hasRecord(job)) return
  if (!isNear(fix, pickupOf(job), company_config?.[arrival.config].pickup_radius)) return

  const noteArrival = () => {
    // The driver may have pressed the next step himself meanwhile.
    if (isStillAt(currentTrip)) changeJob(arrival.status, STATUS_ARRIVING)
  }
  const tell = (...answers: Answers) => arrival.tell({ _path: id, driver_id, user_id }, ...answers)
  tellOnce(currentTrip, tell, noteArrival, errorCode => {
    // Only id and type are passed, so the check cannot depend on the step in currentTrip. Errors
    // other than a cancellation just reread the job.
    if (errorCode !== RIDE_ALREADY_CANCELED || !isStillAt({ id, type })) return rereadJob()
    // The job is dropped first, because openWorkOrHome picks the screen from the work that is
    // left.
    loseJob(currentTrip)
    openWorkOrHome()
  })
}
