/*
 * Answers the calls for a driver's open, scheduled and past taxi trips, and for a single one in
 * detail. The shared job lists select and page the trips, while listedOf and historyOf turn each
 * into the form that a call expects. The history and the single view share historyOf, so they
 * cannot drift apart. Two further calls let a driver confirm a scheduled trip or give it back.
 */
import type { Driver } from '../../core/drivers.ts'
import type { ApiRequest } from '../../core/http.ts'
import { problem, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { vehicleTypeTitle } from '../../core/vehicles.ts'
import type { World } from '../../core/World.ts'
import { forJobOf } from '../../jobs/answers.ts'
import { paymentOf } from '../../jobs/Job.ts'
import { jobsAskedFor, listing, openJobs, pageOf, pastJobs, scheduledJobs } from '../../jobs/lists.ts'
import { pictureOf } from '../../jobs/pathPictures.ts'
import { confirmSchedule, giveScheduleBack } from '../../jobs/reminders.ts'
import type { Trip } from './trips.ts'
import { recordOf, taxiService } from './trips.ts'

/**
 * The lists carry the schedule flag under two names and the rider's id both flat and inside user;
 * the record's own fields stay.
 */
function listedOf(trip: Trip) {
  const record = recordOf(trip)
  return { ...record, is_scheduled: record.is_schedule, user: { user_id: record.user_id } }
}

/** A past trip in the form of the history and the trip view. A cancelled one has cost nothing. */
function historyOf(trip: Trip, request: ApiRequest) {
  // The fields taken out here go into the nested groups below; of the rest, only single values are
  // used.
  const { trip_status, trip_number, pickup_location, way_points, dropoff_location, ...record } =
    recordOf(trip)
  const { fare, surge } = trip.details
  // Time and distance come from the takings and are 0 without them. The detailed fare fields
  // appear only if the trip has a fare; otherwise the spread adds nothing and the final fare is 0.
  // The discount sums the general one and the promo, so 0 and 5 give 5.
  return {
    trip_request_id: trip.id,
    passenger_id: record.user_id,
    request_time: record.trip_request_time,
    trip_basic_info: { trip_status, trip_number, trip_image: pictureOf(trip, request) },
    time_info: { trip_time: trip.takings?.minutes ?? 0 },
    distance_info: { trip_distance: trip.takings?.distance ?? 0 },
    location_info: { pickup_location, way_points, dropoff_location },
    trip_vehicle_type: { vehicle_type_name: vehicleTypeTitle(record.vehicle_type_id) },
    payment_info: paymentOf(trip),
    fare_info: {
      final_trip_fare: fare?.trip_final_amount ?? 0,
      price_type: record.price_type,
      ...(fare && {
        gross_trip_fare: fare.trip_amount,
        minimum_fare: fare.minimum_fare,
        base_fare: fare.base_fare,
        distance_fare: fare.distance_fare,
        time_fare: fare.time_fare,
        waiting_time_fare: fare.trip_wait_time_amount,
        trip_extracharge_amount: fare.trip_extracharge_amount,
        surge_multiplier: surge,
        surge_fare: fare.surge_fare,
        company_commission: fare.trip_commision_amount,
        tax: fare.trip_tax_amount,
        tolls_fare: fare.trip_tolls_amount,
        discount: fare.discount + fare.promocode_discount,
        promocode_discount: fare.promocode_discount,
        additional_discount: fare.addition_discount_amount,
        other_charges: fare.other_charges,
      }),
    },
  }
}

/** The same path answers in two forms: by offset, or by the number of a page. */
function history(world: World, request: ApiRequest, driver: Driver) {
  const { params } = request
  // What is required depends on the form of the call, so it is checked here and not in the route.
  // A page parameter that is present and not empty selects the paged form.
  const needs = params.page ? ['no_of_records', 'start_date', 'end_date'] : ['user_id', 'start', 'limit']
  // Only the first missing name is reported. An empty text counts as given, because the test is
  // for undefined.
  const missing = needs.find(name => params[name] === undefined)
  if (missing) return problem(400, `${missing} is missing`)
  // The offset form is left entirely to listing, which is built for this call and run at once.
  if (!params.page) return listing(taxiService, pastJobs, 'history', historyOf)(world, request, driver)
  const trips = pastJobs(jobsAskedFor(taxiService, world, params, driver), params)
  const limit = Number(params.no_of_records)
  // Pages count from 1: page 3 with 10 records starts at 20, and page 1 at 0.
  const start = (Number(params.page) - 1) * limit
  // The text 'list' names the array in the result, which is why it can be taken out under that
  // name. The flag is_last is 'Y' or 'N' text, so it is compared and turned into a boolean for
  // has_next.
  const { list, is_last } = pageOf(trips, { start, limit }, 'list', trip => historyOf(trip, request))
  return success({ list, pagination: { has_next: is_last === 'N' } })
}

/**
 * Shared by the two lists that are read by offset. The history has no needs in its route, since
 * its two forms differ.
 */
const page = { method: 'GET', needs: ['driver_id', 'start', 'limit'] } as const
/**
 * Confirming and giving back need the same; the trip itself is named in the path.
 */
const answerToReminder = { method: 'PUT', needs: ['driver_id'] } as const

/** The lists of open trips, of those that a driver has taken for later, and of his past ones. */
export const tripListRoutes: Route[] = [
  { ...page, path: 'v3.2/trip/upcoming', answer: listing(taxiService, openJobs, 'trips', listedOf) },
  {
    ...page,
    path: 'v3.2/trip/scheduled',
    takesNoMore: true,
    answer: listing(taxiService, scheduledJobs, 'trips', listedOf),
  },
  {
    ...answerToReminder,
    path: 'v3.2/trip/schedule_accept/:trip_id',
    answer: forJobOf(taxiService, confirmSchedule),
  },
  {
    ...answerToReminder,
    path: 'v3.2/trip/schedule_cancel/:trip_id',
    answer: forJobOf(taxiService, giveScheduleBack),
  },
  {
    method: 'GET',
    path: 'v3.2/trip/history',
    answer: history,
  },
  {
    method: 'GET',
    path: 'v3.2/trip/view/:trip_id',
    answer: forJobOf(taxiService, (trip, _params, _world, request) => success(historyOf(trip, request))),
  },
]
