import type { Driver } from '../../core/drivers.ts'
import { type ApiRequest, type Reply, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'
import { expectRequest, PAUSE, steer } from '../../jobs/autopilot.ts'
import { fareOf, PRICED_BY, type Ride } from './taxiFares.ts'
import { isTaken, nextSteps, pricedOf, runningTrips, STATUS, type Trip } from './trips.ts'

const NOTHING_FOUND = 4001
const CANCELLED = 2002
const COMPLETED = 2003
const TAKEN = 2004

const MINUTE = 60_000

const over: Record<number, Reply> = {
  [STATUS['cancelled by the driver']]: refusal('You have cancelled this trip', CANCELLED),
  [STATUS['cancelled by the rider']]: refusal('The rider has cancelled this trip', CANCELLED),
  [STATUS['cancelled by an administrator']]: refusal('This trip has been cancelled', CANCELLED),
  [STATUS.completed]: refusal('This trip is completed', COMPLETED),
  [STATUS.refused]: refusal('Another driver has taken this trip', TAKEN),
}

type Answer = (trip: Trip, params: ApiRequest['params'], world: World, driver: Driver) => Reply

/** Answers for a trip of this driver only. */
const forTrip =
  (answer: Answer) =>
  (world: World, { params }: ApiRequest, driver: Driver): Reply => {
    const trip = world.trips.get(String(params.trip_id ?? params.trip_request_id))
    if (trip?.driver !== driver) return refusal('This is the trip of another driver', trip && TAKEN)
    return answer(trip, params, world, driver)
  }

/** A reply may have been lost: who takes a step again has taken it. */
const takeStep: Answer = (trip, params, world, driver) => {
  const { record } = trip
  const wanted = Number(params.trip_status)
  if (record.trip_status === wanted) return success({ trip_status: wanted })
  const refused =
    isTaken(trip) && wanted === STATUS.accepted ? over[STATUS.refused] : over[record.trip_status]
  if (refused) return refused
  if (!nextSteps[record.trip_status]?.includes(wanted))
    return refusal(`A trip cannot go from ${record.trip_status} to ${wanted}`)
  record.trip_status = wanted
  if (wanted === STATUS['in progress']) trip.started = Date.now()
  if (over[wanted]) expectRequest(world, driver, PAUSE.answered)
  if (wanted !== STATUS.refused) steer(world, driver)
  return success({ trip_status: wanted })
}

function rideOf({ record, plan, started = 0 }: Trip, { distance, trip_fare }: ApiRequest['params']): Ride {
  if (record.price_type === PRICED_BY['fixed price']) return plan
  const minutes = (Date.now() - started) / MINUTE
  const isMetered = record.price_type === PRICED_BY.meter
  return { distance: Number(distance) || 0, minutes, price: isMetered ? Number(trip_fare) : undefined }
}

const end: Answer = (trip, params, world, driver) => {
  const { record, booking, tolls } = trip
  if (trip.fare) return success({ trip_id: record.id })
  const refused = over[record.trip_status]
  if (refused) return refused
  if (!trip.started) return refusal('This trip has not begun')
  const ride = rideOf(trip, params)
  if (Number.isNaN(ride.price)) return refusal('What does the meter say?')

  const { rider } = booking
  trip.fare = fareOf(world, pricedOf(trip), {
    ...ride,
    waited: Number(params.waiting_timeout ?? 0) / 60,
    tolls: tolls.reduce((sum, toll) => sum + toll.trip_tolls_amount, 0),
  })
  trip.paidByWallet = record.wallet_id ? Math.min(rider.balance, trip.fare.trip_final_amount) : 0
  rider.balance -= trip.paidByWallet
  rider.trips++
  record.trip_status = STATUS.completed
  expectRequest(world, driver, PAUSE.completed)
  steer(world, driver)
  return success({ trip_id: record.id })
}

/** What the driver proposes waits for the rider, who answers at the desk. */
const propose =
  (change: (params: ApiRequest['params']) => Trip['change']): Answer =>
  (trip, params) => {
    if (trip.record.trip_status !== STATUS.arrived) return refusal('You have not arrived')
    trip.change = { ...change(params), est_trip_amount: Number(params.est_fare) }
    return success({ trip_id: trip.record.id })
  }

const reasons = [
  'The rider did not come',
  'The rider asked me to cancel',
  'I cannot reach the pickup',
  'Something is wrong with the vehicle',
]

const ask = { method: 'GET' } as const
const send = { method: 'POST' } as const
const trip = ['trip_id']

/** A driver's side of a taxi trip, from the request to the rating. */
export const tripRoutes: Route[] = [
  {
    ...ask,
    path: 'v3.2/driver/active_trip',
    needs: ['driver_id'],
    answer(world, _, driver) {
      const [running] = runningTrips(world, driver)
      if (!running) return success({})
      const { id, trip_type, trip_status } = running.record
      return success({ id, type: trip_type, status: trip_status })
    },
  },
  {
    ...send,
    path: 'v3.2/trip/driver_acknowledge',
    needs: ['driver_id', ...trip],
    answer: forTrip(({ record }) => success({ trip_id: record.id })),
  },
  {
    ...send,
    path: 'v3.2/trip/end',
    needs: ['driver_id', 'distance', 'dropoff_location', 'dropoff_latitude', 'dropoff_longitude', ...trip],
    answer: forTrip(end),
  },
  {
    ...send,
    path: 'v3.2/trip/trip_image',
    needs: ['trip_type', 'trip_path', ...trip],
    answer: forTrip(({ record }) => success({ trip_id: record.id })),
  },
  { ...ask, path: 'v3.2/trip/trip_image', needs: trip, answer: forTrip(() => success({})) },
  {
    ...ask,
    path: 'v3.2/trip/fare',
    needs: trip,
    answer: forTrip(({ fare }) => (fare ? success({ fare }) : refusal('This trip is not over'))),
  },
  {
    ...ask,
    path: 'v3.2/trip/tax/:trip_id',
    answer: forTrip(({ fare }) =>
      success({ tax: (fare?.taxes ?? []).map(({ title, value }) => ({ title, tax_amount: value })) }),
    ),
  },
  {
    ...ask,
    path: 'v3.2/wallet/trip',
    needs: ['user_id', 'wallet_id', ...trip],
    isAboutRider: true,
    answer: forTrip(({ paidByWallet }) =>
      paidByWallet ? success({ amount: paidByWallet }) : refusal('No wallet has paid', NOTHING_FOUND),
    ),
  },
  {
    ...ask,
    path: 'v3.2/base/tip',
    needs: trip,
    answer: forTrip(({ booking: { tip }, record: { payment_mode } }) =>
      tip ? success({ tip: { amount: tip, payment_mode } }) : refusal('There is no tip', NOTHING_FOUND),
    ),
  },
  {
    ...send,
    path: 'v3.2/trip/rating',
    needs: ['trip_type', 'from_user_id', 'to_user_id', 'rate', 'review', ...trip],
    answer: forTrip(({ record, booking }, { rate }, world, driver) => {
      booking.rider.stars.push(Number(rate))
      expectRequest(world, driver, PAUSE.rated)
      return success({ trip_id: record.id })
    }),
  },
  {
    ...send,
    path: 'v3.2/trip/tolls',
    needs: ['trip_request_id', 'driver_id', 'trip_tolls_amount', 'tolls_latitude', 'tolls_longitude'],
    answer: forTrip(({ tolls }, { trip_tolls_amount }) => {
      const amount = Number(trip_tolls_amount)
      if (!(amount > 0)) return refusal('This is no amount')
      tolls.push({ created_date: Math.floor(Date.now() / 1000), trip_tolls_amount: amount })
      return success({ tolls })
    }),
  },
  {
    ...ask,
    path: 'v3.2/trip/tolls',
    needs: ['trip_request_id'],
    answer: forTrip(({ tolls }) => success({ tolls })),
  },
  {
    method: 'PUT',
    path: 'v3.2/trip/vehicletype/:trip_id',
    needs: ['user_id', 'vehicle_type_id', 'est_fare'],
    answer: forTrip(propose(({ vehicle_type_id }) => ({ vehicle_type_id: Number(vehicle_type_id) }))),
  },
  {
    method: 'PUT',
    path: 'v3.2/trip/luggage/:trip_id',
    needs: ['user_id', 'trip_luggage', 'est_fare'],
    answer: forTrip(propose(({ trip_luggage }) => ({ trip_luggage: Number(trip_luggage) }))),
  },
  {
    ...ask,
    path: 'v3.2/base/cancellation_reason',
    needs: ['user_type', 'service_type', 'trip_status'],
    answer: () =>
      success({
        reasons_list: reasons.map((cancellation_title, index) => ({
          cancellation_reason_id: index + 1,
          cancellation_title,
        })),
      }),
  },
  {
    ...send,
    path: 'v3.2/alert/sos',
    needs: ['user_id', 'user_type', 'trip_type', 'comment', 'latitude', 'longitude', 'address', ...trip],
    answer(world, { params }, { user }) {
      world.log.add('message', `SOS of ${user.first_name} at ${params.address}`, params, true)
      return success({})
    },
  },
  // The last: its path would also answer to those above.
  { ...ask, path: 'v3.2/trip/:trip_id', answer: forTrip(({ record }) => success({ trip: record })) },
  {
    method: 'PUT',
    path: 'v3.2/trip/:trip_id',
    needs: ['trip_status', 'driver_id'],
    isAboutRider: true,
    answer: forTrip(takeStep),
  },
]
