/*
 * Gathers the calls about rental trips into one object. A call is described rather than coded:
 * `operation` gets the address, the end point, what is sent, how the answer is read and how a
 * failure is told. The operations shared between services come from `jobOperations`, fed by
 * `service`, and a few are borrowed straight from `tripApi`. Order matters in every spread: an
 * entry written after `jobOperations` replaces one of the same name, and in
 * `changeVehicleTypeOnceArrived` the later 'put' replaces the 'get' that `asked` brings.
 */
import type { Id } from '#/base/ids'
import { TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import type {
  RentalBroadcastJob,
  RentalDetails,
  RentalFare,
  RentalHistoryDetail,
  RentalHistoryRecord,
  RentalPackage,
  RentalScheduledJob,
} from '#/core/records/rental'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import {
  awaited,
  data,
  everything,
  messageOnly,
  operation,
  params,
  silent,
  toasted,
} from '#/net/request/operation'
import { jobOperations, looksOf } from './jobOperations'
import {
  type Dropoff,
  type HistoryPage,
  type JobEnd,
  jobDetails,
  jobEnding,
  type Page,
  type Paged,
  roadPicture,
  type TaxLine,
} from './jobRows'
import type { Pickup, Pricing } from './Pricing'
import { tripApi } from './tripApi'

/**
 * The address for the rental calls. The two earnings calls do not use it, because their figures
 * come from the driver address.
 */
const rentals = { baseUrl: ApiEndpoints.BASE_URL_RENTAL } as const

/** The screen that asks shows the failure. */
const asked = { ...rentals, method: 'get', failure: everything } as const

/**
 * Stands apart from `asked` on purpose: it has another address, and its failures are told with
 * `messageOnly` and not with `everything`.
 */
const earnings = { method: 'get', baseUrl: ApiEndpoints.BASE_URL_DRIVER, failure: messageOnly } as const

/**
 * The name `trip_id` is also handed to the late look of `completeTrip` as text, so renaming the
 * field here means renaming it there too.
 */
type TripId = { trip_id: Id }
/**
 * The server counts `total_rides`. Both earnings calls hand this on as `total_jobs`, so callers do
 * not meet the server's name.
 */
type Earnings = { total_earning: Numeric; total_rides: Numeric }

/**
 * Rental tolls come in a list and with field names of their own. `tollCalls` turns these rows into
 * its common `TollRow`, so a change of this shape has to be followed there.
 */
type Tolls = { added_tolls: { date_time: Numeric; amount: Numeric }[] }

/**
 * Used twice: `jobOperations` makes the shared operations from it, and `looksOf` makes the late
 * look of `completeTrip`. Without `as const` the word would widen from 'trip' to any string.
 */
const service = {
  ...rentals,
  type: TRIP_TYPE_RENTAL,
  word: 'trip',
  endPoints: {
    job: ApiEndpoints.API_RENTAL,
    acknowledge: ApiEndpoints.API_RENTAL_DRIVER_ACK,
    tolls: ApiEndpoints.API_RENTAL_ADD_TOLLS,
    fare: ApiEndpoints.API_RENTAL_TRIP_FARE,
    rating: ApiEndpoints.API_RENTAL_TRIP_RATING,
    road: ApiEndpoints.API_RENTAL_TRIP_ADD_TRIP_PATH,
  },
} as const

/** Vehicles hired with their driver by the hour. */
export const rentalTripApi = {
  ...jobOperations<'trip', Tolls, RentalFare>(service),

  acceptBroadcastAPI: operation({
    ...rentals,
    ...silent,
    endPoint: 'v3/rentaltrip/broadcastaccept',
    send: params,
    answer: data<unknown>,
  }),

  getTripDetails: operation({
    ...rentals,
    ...jobDetails(TRIP_TYPE_RENTAL),
    endPoint: ApiEndpoints.API_RENTAL,
    answer: data<{ trip: RentalDetails }>,
  }),

  getTripUser: tripApi.getTripUser,

  /** The road is not sent here, but by `addTripPath`. */
  completeTrip: operation({
    ...rentals,
    ...awaited,
    ...jobEnding,
    endPoint: ApiEndpoints.API_RENTAL_END,
    send: params<JobEnd & TripId & { trip_path: ''; trip_fare?: number | string }>,
    lookWhenLate: looksOf(service).end('trip_id'),
  }),

  getCancellationReasons: tripApi.getCancellationReasons,

  callSos: tripApi.callSos,

  /** The rentals that every driver with this vehicle type can accept. */
  getRentalUpcomingJobsAPI: operation({
    ...rentals,
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.API_RENTAL_UPCOMING,
    send: params<Page & { user_id: Id; vehicle_type_id?: Id }>,
    answer: data<(Paged & { broadcast_trips?: RentalBroadcastJob[] }) | undefined>,
  }),

  /** The rentals that this driver has accepted. */
  getRentalMyJobsAPI: operation({
    ...rentals,
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.API_RENTAL_SCHEDULED,
    send: params<{ user_id: Id }>,
    answer: data<{ upcoming?: RentalScheduledJob[] } | undefined>,
  }),

  getRentalTodayEarningsAPI: operation({
    ...earnings,
    endPoint: 'v3.1/driver/earning_today',
    send: params<{ driver_id: Id; service_type: number }>,
    // Picks out the two figures and drops whatever else the answer holds. The values are passed on
    // as they came, without conversion. There must be an answer, since taking `undefined` apart
    // throws.
    answer: ({ total_earning, total_rides }: Earnings) => ({ total_earning, total_jobs: total_rides }),
  }),

  /** For any period, in spite of the name. */
  getRentalWeeklyEarningsAPI: operation({
    ...earnings,
    endPoint: 'v3.1/driver/earning',
    send: params<{ start_date: number; end_date: number; driver_id: Id; service_type: number }>,
    // Works like the answer of today's earnings, with the time online added. If the server leaves
    // that time out, `online_hours` is `undefined` and not 0, so a caller can tell unknown from
    // none.
    answer: ({
      total_earning,
      total_rides,
      total_online_time,
    }: Earnings & { total_online_time?: Numeric }) => ({
      total_earning,
      total_jobs: total_rides,
      online_hours: total_online_time,
    }),
  }),

  getRentalTripHistory: operation({
    ...rentals,
    method: 'get',
    endPoint: ApiEndpoints.API_RENTAL_TRIP_HISTORY,
    send: params<HistoryPage>,
    answer: data<Paged & { history?: RentalHistoryRecord[] }>,
    failure: messageOnly,
  }),

  getRentalTripHistoryDetails: operation({
    ...rentals,
    method: 'get',
    endPoint: 'v3.2/rental/view',
    send: params<TripId>,
    answer: data<Partial<RentalHistoryDetail> | undefined>,
    failure: messageOnly,
  }),

  /** The package whose id is `_path`. */
  getPackageDetails: operation({
    ...asked,
    endPoint: ApiEndpoints.API_RENTAL_PACKAGE,
    send: params<{ _path: Id }>,
    answer: data<{ rental_package_title: string }>,
  }),

  getUserTripCount: operation({
    ...asked,
    endPoint: ApiEndpoints.API_RENTAL_COUNT,
    send: params<{ user_type: string; user_id: Id }>,
    answer: data<{ count?: Numeric }>,
  }),

  getTripImage: roadPicture({
    ...rentals,
    endPoint: ApiEndpoints.API_RENTAL_TRIP_ADD_TRIP_PATH,
    // `roadPicture` hands over the bare id, and this puts it under the name that rentals use. The
    // end point is the same one that `service` lists as `road`.
    send: tripId => ({ trip_id: tripId }),
  }),

  getRentalPricing: operation({
    ...asked,
    endPoint: ApiEndpoints.API_RENTAL_PRICING,
    send: params<Pickup & Partial<Dropoff> & { user_id: Id; package_id: Id }>,
    answer: data<Pricing>,
  }),

  getRentalPackages: operation({
    ...asked,
    endPoint: ApiEndpoints.API_RENTAL_PACKAGE_LIST,
    // The list of packages depends on nothing that the caller knows, so the call takes no
    // arguments and sends no fields.
    send: () => ({}),
    answer: data<{ package?: RentalPackage[] }>,
  }),

  getTaxDetailsList: operation({
    ...asked,
    endPoint: ApiEndpoints.API_RENTAL_TRIP_TAX_DETAILS_LIST,
    send: params<{ _path: Id }>,
    answer: data<{ tax: TaxLine[] }>,
  }),

  changeVehicleTypeOnceArrived: operation({
    ...asked,
    method: 'put',
    endPoint: ApiEndpoints.API_RENTAL_TRIP_CHANGE_VEHICLE_TYPE_ON_RIDE,
    send: params<{
      _path: Id
      user_id: Id
      vehicle_type_id: Id
      /**
       * Has to belong to the same vehicle type as `vehicle_type_id`; nothing here checks that the
       * two match.
       */
      vehicle_type_name: string
      est_fare: number | string
      user_type: string
    }>,
    answer: data<unknown>,
  }),
}
