import { surgeAt } from '../../core/areas.ts'
import type { Driver } from '../../core/drivers.ts'
import type { World } from '../../core/World.ts'
import type { Rider } from '../../jobs/riders.ts'
import { addressOf } from '../../town/places.ts'
import type { Place } from '../../town/town.ts'
import { type Fare, fareOf, PRICED_BY, type Priced, plan, type Ride } from './taxiFares.ts'

/** How far a trip has come, or how it has ended. */
export const STATUS = {
  offered: 1,
  accepted: 3,
  arriving: 4,
  'in progress': 5,
  'cancelled by the driver': 6,
  'cancelled by the rider': 7,
  completed: 8,
  arrived: 9,
  refused: 11,
  'cancelled by an administrator': 12,
} as const

const { offered, accepted, arriving, arrived, completed } = STATUS
const inProgress = STATUS['in progress']
const byDriver = STATUS['cancelled by the driver']

/** The steps that a driver can take, by where the trip stands. It is completed by a call of its own. */
export const nextSteps: Record<number, readonly number[]> = {
  [offered]: [accepted, STATUS.refused],
  [accepted]: [arriving, arrived, byDriver],
  [arriving]: [arrived, byDriver],
  [arrived]: [inProgress, byDriver],
}

export const payments = {
  cash: { payment_mode: 1, hasWallet: false },
  card: { payment_mode: 2, hasWallet: false },
  wallet: { payment_mode: 3, hasWallet: true },
  'cash and wallet': { payment_mode: 1, hasWallet: true },
}

type NamedPlace = Place & { name?: string }

/** What a rider asks for. */
export type Booking = {
  rider: Rider
  payment: keyof typeof payments
  price: keyof typeof PRICED_BY
  pickup: NamedPlace
  stops: NamedPlace[]
  dropoff: NamedPlace
  passengers: number
  luggage: number
  notes: string
  isScheduled: boolean
  /** An operator has said yes for the driver. */
  isAccepted: boolean
  /** Seconds that the driver has to answer. */
  timeOut: number
  /** Taken off the fare. */
  promo: number
  /** Given on top once the trip is over. */
  tip: number
}

/** The trip as the application gets it. */
type TripRecord = ReturnType<typeof recordOf>

/** What the driver proposes once he has arrived. The rider has to agree. */
export type Change = Partial<Pick<TripRecord, 'vehicle_type_id' | 'trip_luggage' | 'est_trip_amount'>>

export type Trip = {
  driver: Driver
  booking: Booking
  record: TripRecord
  /** What the price was multiplied by when the rider asked. */
  surge: number
  /** Milliseconds since the epoch. */
  offered: number
  started?: number
  /** The way for which a fixed price was made. */
  plan: Ride
  /** Their dates are Unix seconds. */
  tolls: { created_date: number; trip_tolls_amount: number }[]
  change?: Change
  /** Once it is over. */
  fare?: Fare
  paidByWallet: number
}

export const newTrips = () => new Map<string, Trip>()

const FIRST_ID = 5001
const HALF_AN_HOUR = 30 * 60_000

const addressAt = (place: NamedPlace) =>
  [place.name, addressOf(place) ?? 'out of town'].filter(Boolean).join(', ')

const dropoffOf = (place: NamedPlace) => ({
  dropoff_location: addressAt(place),
  dropoff_latitude: place.latitude,
  dropoff_longitude: place.longitude,
})

function recordOf(id: number, { user }: Driver, booking: Booking) {
  const { rider, payment, price, pickup, stops, dropoff, passengers, luggage, notes } = booking
  const { payment_mode, hasWallet } = payments[payment]
  return {
    id,
    trip_number: id,
    trip_status: (booking.isAccepted ? accepted : offered) as number,
    trip_type: 1,
    driver_id: user.id,
    user_id: rider.user.id,
    requested_by: rider.user.id,
    additional_passenger_info: '',
    is_schedule: booking.isScheduled ? 1 : 0,
    trip_request_time: new Date(Date.now() + (booking.isScheduled ? HALF_AN_HOUR : 0)).toISOString(),
    pickup_location: addressAt(pickup),
    pickup_latitude: pickup.latitude,
    pickup_longitude: pickup.longitude,
    ...dropoffOf(dropoff),
    way_points: stops.map(({ name, ...place }) => ({ address: addressAt({ name, ...place }), ...place })),
    vehicle_type_id: 1,
    price_type: PRICED_BY[price] as number,
    no_of_passenger: passengers,
    trip_luggage: luggage,
    trip_notes: notes,
    payment_mode,
    wallet_id: hasWallet ? 9000 + rider.user.id : '',
    est_trip_amount: 0,
  }
}

/** What of a trip decides its fare. */
export const pricedOf = ({ record, booking: { promo }, surge }: Trip): Priced => ({ ...record, promo, surge })

function estimate(world: World, trip: Trip): void {
  const { pickup, stops, dropoff } = trip.booking
  trip.plan = plan(world, [pickup, ...stops, dropoff])
  trip.record.est_trip_amount = fareOf(world, pricedOf(trip), trip.plan).trip_final_amount
}

export function book(world: World, driver: Driver, booking: Booking): Trip {
  const id = FIRST_ID + world.trips.size
  const record = recordOf(id, driver, booking)
  const surge = surgeAt(world, booking.pickup)
  const trip: Trip = {
    driver,
    booking,
    record,
    surge,
    offered: Date.now(),
    plan: { distance: 0, minutes: 0 },
    tolls: [],
    paidByWallet: 0,
  }
  estimate(world, trip)
  world.trips.set(String(id), trip)
  return trip
}

export function changeDropoff(world: World, trip: Trip, place: NamedPlace): void {
  trip.booking.dropoff = place
  Object.assign(trip.record, dropoffOf(place))
  estimate(world, trip)
}

const placeIn = (record: TripRecord, role: 'pickup' | 'dropoff') => ({
  latitude: record[`${role}_latitude`],
  longitude: record[`${role}_longitude`],
  address: record[`${role}_location`],
})

/** The request as it is written to the driver's inbox. */
export const requestOf = ({ record, booking }: Trip) => ({
  driver_id: record.driver_id,
  user_id: record.user_id,
  request_time_out: booking.timeOut,
  trip: {
    trip_id: record.id,
    trip_number: record.trip_number,
    status: record.trip_status,
    is_schedule: record.is_schedule,
    vehicle_type_id: record.vehicle_type_id,
    no_of_passenger: record.no_of_passenger,
    trip_luggage: record.trip_luggage,
    notes: record.trip_notes,
    payment_mode: record.payment_mode,
    wallet_id: record.wallet_id,
    estimated_fare: record.est_trip_amount,
    locations: {
      pickup_location: placeIn(record, 'pickup'),
      dropoff_location: placeIn(record, 'dropoff'),
      way_points: record.way_points,
    },
  },
})

/** Seconds that an answer may be on its way. */
const GRACE = 10

/** Whether the driver has let his time pass, so that the rider has found another one. */
export const isTaken = ({ record, offered: time, booking }: Trip): boolean =>
  record.trip_status === offered && Date.now() > time + (booking.timeOut + GRACE) * 1000

const running: readonly number[] = [accepted, arriving, arrived, inProgress]

/** All that the driver was ever asked for, the oldest first. */
export const tripsOf = ({ trips }: World, driver: Driver): Trip[] =>
  [...trips.values()].filter(trip => trip.driver === driver)

/** The driver's trips that are not over. A scheduled one waits for its time. */
export const runningTrips = (world: World, driver: Driver): Trip[] =>
  tripsOf(world, driver).filter(
    ({ record }) =>
      running.includes(record.trip_status) && !(record.is_schedule && record.trip_status === accepted),
  )

/** What the driver has before him: a request to answer, or a trip. */
export const isBusy = (world: World, driver: Driver): boolean =>
  runningTrips(world, driver).length > 0 ||
  tripsOf(world, driver).some(trip => trip.record.trip_status === offered && !isTaken(trip))

export const completedTrips = (world: World, driver: Driver): Trip[] =>
  tripsOf(world, driver).filter(({ record }) => record.trip_status === completed)

export const statusName = ({ record }: Trip): string =>
  Object.entries(STATUS).find(([, code]) => code === record.trip_status)?.[0] ?? ''
