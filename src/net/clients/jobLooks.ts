import { type Id, isSameId } from '#/base/ids'
import {
  PARCEL_STATUS_REPLACE_COMPLETE,
  PARCEL_STATUS_RETURN_COMPLETE,
  RIDE_ALREADY_ACCEPTED,
  RIDE_ALREADY_CANCELED,
  RIDE_ALREADY_COMPLETED,
  STATUS_COMPLETED,
  TRIP_TYPE_NORMAL,
} from '#/config/codes/Constants'
import { type Service, serviceFacts, settlesAccept, standingIn } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import type { TripRecord } from '#/core/records/taxi'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { codeOnly, data, type LookWhenLate, operation, path } from '#/net/request/operation'
import { isBusy } from '#/rules/isOnTrip'
import { DashboardApi } from './DashboardApi'
import type { JobStep } from './jobRows'

// While the reply to a driver's step is late, these functions ask the server whether the step has been taken.

const COMPLETED = [STATUS_COMPLETED, PARCEL_STATUS_RETURN_COMPLETE, PARCEL_STATUS_REPLACE_COMPLETE]

/** What these functions need from a job's record. Each service has other names for it. */
type JobState = { status?: Numeric; driver?: Id | null }

/** The functions for one service's jobs. `stateOf` reads a job's state from the reply. */
export function jobLooks<Reply>(
  { type, ...row }: { type: Service; baseUrl: string; endPoint: string },
  stateOf: (reply: Reply) => JobState,
) {
  const { accepted, refused } = serviceFacts[type]
  const ask = operation({ ...row, method: 'get', send: path, answer: data<Reply>, failure: codeOnly })
  return {
    /** For a step that sends the wanted status in this field. */
    step:
      <Field extends string>(
        field: Field,
      ): LookWhenLate<[step: JobStep & { [Name in Field]: number }], unknown> =>
      ([step], onDone, onRefused) => {
        // A driver who refuses a job does not wait for the reply.
        if (step[field] === refused) return
        const isAccept = step[field] === accepted
        ask(
          step._path,
          reply => {
            const { status, driver } = stateOf(reply)
            const isHis = isSameId(driver, step.driver_id)
            const isAccepted = isAccept && standingIn(type, status) === 'his'
            if (isHis && (isAccepted || Number(status) === step[field])) onDone(undefined)
            else if (isAccept && settlesAccept(type, { status, driver }))
              onRefused(Number(driver) && !isHis ? RIDE_ALREADY_ACCEPTED : RIDE_ALREADY_CANCELED)
          },
          // The server may refuse to show a driver a job that another driver has.
          errorCode => {
            if (isAccept && errorCode !== undefined && settlesAccept(type, { errorCode }))
              onRefused(errorCode)
          },
        )
      },

    /** For the call that ends a job and sends the job's id in this field. */
    end:
      <Field extends string>(field: Field): LookWhenLate<[end: { [Name in Field]: Id }], unknown> =>
      ([end], onDone) =>
        ask(
          end[field],
          reply => {
            if (COMPLETED.includes(Number(stateOf(reply).status))) onDone(undefined)
          },
          code => {
            if (code === RIDE_ALREADY_COMPLETED) onDone(undefined)
          },
        ),
  }
}

/**
 * For a call whose result does not matter to the driver, such as a rating. If the reply is late, it counts as a
 * success, and he goes on.
 */
export const goOn: LookWhenLate<unknown[], unknown> = (_given, onDone) => onDone(undefined)

/** For the driver's yes to a booking. Once the server has it, it names the booking as his active job. */
export const byBooking =
  (booked: number): LookWhenLate<[{ _path: Id; driver_id: Id }], unknown> =>
  ([{ _path, driver_id }], onDone) =>
    DashboardApi.checkActiveRide({ driver_id }, ({ id, type } = {}) => {
      if (isSameId(id, _path) && Number(type) === booked) onDone(undefined)
    })

const askTrip = operation({
  method: 'get',
  endPoint: ApiEndpoints.API_TRIP,
  baseUrl: ApiEndpoints.BASE_URL_TRIP_NEW,
  send: path,
  answer: data<{ trip?: TripRecord }>,
  failure: codeOnly,
})

/**
 * For a trip that the driver begins without a request. If he has accepted another job meanwhile, the active job proves
 * nothing, and this never reports a success.
 */
export const byNewTrip: LookWhenLate<[{ driver_id?: Id }], { id: Id; trip_id: Id }> = (
  [{ driver_id = '' }],
  onDone,
) =>
  DashboardApi.checkActiveRide({ driver_id }, ({ id, type } = {}) => {
    if (!id || Number(type) !== TRIP_TYPE_NORMAL || isBusy()) return
    // For a while the server may still name the trip before this one. That trip's own record then says that it is over.
    askTrip(id, ({ trip }) => {
      const isHis = standingIn(TRIP_TYPE_NORMAL, trip?.trip_status) === 'his'
      if (isHis && !isBusy()) onDone({ id, trip_id: id })
    })
  })
