/*
 * Describes the calls about taxi trips, along with calls that other services borrow, such as the
 * rider's record, the cancellation reasons and the call for help. Each description starts from
 * shared groups of options and then adds its end point and the shape of what is sent and answered.
 * A key written after a spread wins, which is how `getUserRatings` posts although `asked` says
 * 'get'. `looks` reads status and driver from a trip and serves both `updateTripStatus` and
 * `completeTrip`. The object itself keeps no state.
 */
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { TripFare } from '#/config/codes/TripFare'
import type { Numeric } from '#/config/codes/TripPricing'
import type { TripHistoryRecord, TripRecord } from '#/core/records/taxi'
import { encode } from '#/net/directions/PolylineUtils'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { awaited, data, everything, operation, params, path, silent, toasted } from '#/net/request/operation'
import { byBooking, goOn, jobLooks } from './jobLooks'
import {
  acknowledgement,
  amountToCollect,
  type Dropoff,
  type JobStep,
  jobDetails,
  jobEnding,
  jobStep,
  type Rating,
  roadPicture,
  roadUpload,
  type SosCall,
  scheduleStep,
  type TaxLine,
  tollList,
  tollReport,
} from './jobRows'

/**
 * The usual address for taxi calls. A call to another address sets its own `baseUrl` after the
 * spread, as `getTip` does; placed before it, the value would be overwritten by this one.
 */
const trips = { baseUrl: ApiEndpoints.BASE_URL_TRIP_NEW } as const

/**
 * The second argument reduces an answer to the two facts that a look needs. If the answer has no
 * trip, both are `undefined` and nothing throws.
 */
const looks = jobLooks(
  { ...trips, type: TRIP_TYPE_NORMAL, endPoint: ApiEndpoints.API_TRIP },
  ({ trip }: { trip?: TripRecord }) => ({ status: trip?.trip_status, driver: trip?.driver_id }),
)

/** The screen that asks shows the failure. */
const asked = { ...trips, method: 'get', failure: everything } as const

/**
 * A change of the booking that the driver proposes to the rider at the pickup. `final_fare` is JSON text, and only set
 * for a fixed price.
 */
type BookingChange = {
  /**
   * These fields are common to both changes at the pickup. Each operation adds what it changes:
   * the vehicle type in one, the luggage in the other.
   */
  _path: Id
  user_id: Id
  user_type: string
  /**
   * Required for both changes, while `final_fare` may be left out.
   */
  est_fare: number | string
  final_fare?: string
}

/**
 * The common part of the two changes at the pickup. It does not build on `asked`, because these
 * calls write with 'put' and promise nothing about the answer's shape.
 */
const bookingChange = { ...trips, method: 'put', answer: data<unknown>, failure: everything } as const

/** Taxi trips, and the calls about customers that all services share. */
export const tripApi = {
  updateTripStatus: operation({
    ...trips,
    ...jobStep,
    endPoint: ApiEndpoints.API_TRIP,
    lookWhenLate: looks.step('trip_status'),
    /** A passenger from the street has no user id, and the server refuses an empty one. */
    send: ({
      user_id,
      ...step
    }: JobStep & {
      /**
       * The name of this field is also given to `looks.step` above, so the two must change
       * together. Everything but `user_id` goes out unchanged in `step`. If `user_id` is null or
       * undefined, the condition is `false`, and spreading `false` adds no key: `{ trip_status: 3
       * }` is then sent without any `user_id`.
       */
      trip_status: number
      is_schedule?: Numeric | boolean
      operator_id?: Id
      vehicle_id?: Id
    }) => ({ ...step, ...(user_id != null && { user_id }) }),
  }),

  sendACK: operation({
    ...trips,
    ...acknowledgement,
    endPoint: ApiEndpoints.API_DRIVER_ACK,
    send: params<{ driver_id: Id; trip_id: Id }>,
  }),

  getTripDetails: operation({
    ...trips,
    ...jobDetails(TRIP_TYPE_NORMAL),
    endPoint: ApiEndpoints.API_TRIP,
    answer: data<{ trip: TripRecord }>,
  }),

  getTripUser: operation({
    ...silent,
    method: 'get',
    endPoint: ApiEndpoints.API_GET_USER,
    baseUrl: ApiEndpoints.BASE_URL_AUTH,
    send: path,
    answer: data<{ user: NonNullable<TripRecord['user']> }>,
  }),

  completeTrip: operation({
    ...trips,
    ...toasted,
    ...jobEnding,
    endPoint: ApiEndpoints.API_TRIP_END,
    lookWhenLate: looks.end('trip_id'),
    send: params<
      Dropoff & {
        /**
         * Named a second time in `looks.end` above, so rename both together.
         */
        trip_id: Id
        driver_id: Id
        /** With two decimals. */
        distance: string
        /** What the driver read off his meter. */
        trip_fare?: number | string
        currency?: string
        /** Seconds waited since the trip began. */
        waiting_timeout?: number
      }
    >,
    spinner: ['hidden on failure'],
  }),

  getCancellationReasons: operation({
    ...awaited,
    method: 'get',
    endPoint: ApiEndpoints.API_GET_CANCELLATION_REASON,
    baseUrl: ApiEndpoints.BASE_URL_BASE,
    send: params<{ company_id?: Id; user_type: string; service_type: number; trip_status: number }>,
    answer: data<{ reasons_list?: { cancellation_reason_id: Id; cancellation_title: string }[] }>,
  }),

  addToll: operation({
    ...trips,
    ...tollReport,
    endPoint: ApiEndpoints.API_TOLLS,
    send: params<{
      /**
       * The toll end point calls the trip `trip_request_id`, where other calls here say `trip_id`.
       * `tollCalls` translates the common toll into these names, so screens need not know them.
       */
      trip_request_id: Id
      driver_id: Id
      trip_tolls_amount: number | string
      tolls_latitude: number
      tolls_longitude: number
    }>,
  }),

  getTolls: operation({
    ...trips,
    ...tollList,
    method: 'get',
    endPoint: ApiEndpoints.API_TOLLS,
    send: params<{ trip_request_id: Id }>,
    answer: data<{ tolls: unknown[] }>,
  }),

  getTripFare: operation({
    ...trips,
    ...toasted,
    ...amountToCollect,
    method: 'get',
    endPoint: ApiEndpoints.API_TRIP_FARE,
    send: params<{ trip_id: Id }>,
    answer: data<{ fare: TripFare }>,
    spinner: ['hidden on failure'],
  }),

  /** The caller tells the driver whether the call for help has gone out. */
  callSos: operation({
    endPoint: ApiEndpoints.API_SOS,
    baseUrl: ApiEndpoints.BASE_URL_BASE,
    send: params<SosCall>,
    answer: data<unknown>,
    failure: everything,
  }),

  addRating: operation({
    ...trips,
    ...awaited,
    endPoint: ApiEndpoints.API_TRIP_RATING,
    send: params<Rating & { trip_id: Id; trip_type: number }>,
    lookWhenLate: goOn,
    answer: data<unknown>,
  }),

  addTripPath: operation({
    ...trips,
    ...roadUpload,
    endPoint: ApiEndpoints.API_TRIP_ADD_TRIP_PATH,
    // Takes separate arguments, not one object, and writes the points as a short text before
    // sending. The single point 38.5, -120.2 becomes `_p~iF~ps|U`. Without points `encode` falls
    // back to an empty list, and `trip_path` is an empty text.
    send: (tripId: Id, tripType: number, points: readonly Coordinates[] | undefined) => ({
      trip_id: tripId,
      trip_type: tripType,
      trip_path: encode(points),
    }),
    answer: data<unknown>,
  }),

  getTripImage: roadPicture({
    ...trips,
    endPoint: ApiEndpoints.API_TRIP_ADD_TRIP_PATH,
    // `roadPicture` hands over only the trip's id. The end point is the one to which `addTripPath`
    // sends the road.
    send: tripId => ({ trip_id: tripId }),
  }),

  acceptScheduleApi: operation({
    ...trips,
    ...scheduleStep,
    endPoint: ApiEndpoints.API_SCHEDULE_ACCEPT,
    lookWhenLate: byBooking(TRIP_TYPE_NORMAL),
  }),
  rejectScheduleApi: operation({ ...trips, ...scheduleStep, endPoint: ApiEndpoints.API_SCHEDULE_REJECT }),

  getTip: operation({
    ...asked,
    endPoint: ApiEndpoints.API_TRIP_ADD_TIP,
    baseUrl: ApiEndpoints.BASE_URL_BASE,
    send: params<{ trip_id: Id }>,
    answer: data<{ tip?: { amount: Numeric; payment_mode: Numeric } }>,
  }),

  /** A past trip. An answer without its record counts as a failure, because nothing can be shown then. */
  getTripView: operation({
    ...asked,
    endPoint: ApiEndpoints.API_TRIP_VIEW,
    send: path,
    // Looks like a needless copy, but it is the check that the comment above speaks of: taking
    // `undefined` or null apart throws, and that makes the call fail. Handing the argument
    // straight on would report success with nothing to show. An empty object still passes.
    answer: ({ ...trip }: TripHistoryRecord) => trip,
  }),

  changeVehicleTypeOnceArrived: operation({
    ...bookingChange,
    endPoint: ApiEndpoints.API_TRIP_CHANGE_VEHICLE_TYPE_ON_RIDE,
    send: params<BookingChange & { vehicle_type_id: Id; vehicle_type_name: string; price_type?: number }>,
  }),

  changeLuggageOnceArrived: operation({
    ...bookingChange,
    endPoint: ApiEndpoints.API_TRIP_CHANGE_LUGGAGE_ON_RIDE,
    send: params<BookingChange & { trip_luggage: number }>,
  }),

  getUserTripCount: operation({
    ...asked,
    endPoint: ApiEndpoints.API_TRIP_USER_TRIP_COUNT,
    send: params<{ user_type: string; user_id: Id }>,
    answer: data<{ count?: Numeric }>,
  }),

  getUserRatings: operation({
    ...asked,
    method: 'post',
    endPoint: ApiEndpoints.API_USER_RATINGS,
    send: params<{ user_id: Id; service_type: number }>,
    answer: data<{ rating: { total_rating: Numeric; no_of_rating: Numeric } }>,
  }),

  /** The part of the fare that the customer's wallet has paid. An answer without an amount means none. */
  getTripFareDeductionFromWallet: operation({
    ...asked,
    ...amountToCollect,
    endPoint: ApiEndpoints.API_GET_TRIP_FARE_DEDUCTION_FROM_WALLET,
    baseUrl: ApiEndpoints.BASE_URL_TRANSACTION,
    send: params<{ trip_id: Id; user_id: Id; wallet_id: Id }>,
    // A missing answer, a missing amount and a null amount all become 0, so the caller can count
    // on a value. Only the amount is handed on.
    answer: (reply?: { amount?: Numeric }) => ({ amount: reply?.amount ?? 0 }),
  }),

  /** The vehicle types of the company whose id is `_path`. */
  getVehicleTypeApi: operation({
    ...asked,
    endPoint: ApiEndpoints.API_VEHICLE_TYPES,
    baseUrl: ApiEndpoints.BASE_URL_VEHICLE,
    send: params<{ _path?: Id; service_type_id: number }>,
    answer: data<{ vehicle_type_list: { id: Id; max_luggage_capacity?: Numeric }[] }>,
  }),

  getTaxDetailsList: operation({
    ...asked,
    endPoint: ApiEndpoints.API_TAX_DETAILS_LIST,
    send: params<{ _path: Id }>,
    answer: data<{ tax: TaxLine[] }>,
  }),
}
