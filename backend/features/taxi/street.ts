/*
 * Starts taxi trips that the driver was never asked about, for a passenger from the street or for
 * the holder of a token. Before booking, both calls check that the driver is online and free; then
 * setOut creates the trip, puts it in progress at once and starts the autopilot. Tokens live in
 * one map per world: the desk action adds them, the booking call attaches a trip to them, and the
 * QR code and the panel read them. A street trip takes its destination from the driver's last
 * price query, which the pricing route has stored.
 */
import { randomInt } from 'node:crypto'
import QRCode from 'qrcode'
import { phoneIn, positionOf } from '../../core/car.ts'
import { companyIn } from '../../core/company.ts'
import type { Driver } from '../../core/drivers.ts'
import type { Feature } from '../../core/Feature.ts'
import {
  type ApiRequest,
  file,
  NOTHING_FOUND,
  problem,
  type Reply,
  refusal,
  success,
} from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { addGuest, riderOf, riderWithPhone } from '../../core/riders.ts'
import { SERVICE } from '../../core/services.ts'
import { offerOf } from '../../core/vehicles.ts'
import { perWorld, type World } from '../../core/World.ts'
import { steer } from '../../jobs/autopilot.ts'
import { type Booking, isOver, runningJobs, type Stop, statusFor } from '../../jobs/Job.ts'
import { placeNames, stopNamed } from '../../jobs/jobActions.ts'
import { bookingOf } from '../../jobs/offers.ts'
import { placeIn, pricedGoalsIn } from './taxiFares.ts'
import { bookTrip, type Trip, taxiService, type Wishes } from './trips.ts'

const VEHICLE_MISSING = 5002

/** Trips that were paid at a counter, by the four digits of their tokens. */
const tokensIn = perWorld(() => new Map<string, { dropoff: Stop; trip?: Trip }>())

/**
 * Gives the refusal to send, or undefined if the driver can set out. Callers must ask before
 * setOut, which does not check for itself.
 */
function hindranceOf(world: World, driver: Driver): Reply | undefined {
  if (!driver.work.online.includes(SERVICE.taxi)) return refusal('You are offline')
  if (runningJobs(world, driver).length > 0) return refusal('You are on a trip already')
}

/** Books a trip whose passenger is already in the car. */
function setOut(world: World, driver: Driver, booking: Partial<Booking>, wishes?: Partial<Wishes>): Trip {
  const trip = bookTrip(world, driver, bookingOf(world, booking), wishes)
  // The status is set directly, so the trip skips the stages before the ride. This and the start
  // time come before steer, so that the autopilot is called with a trip already under way.
  trip.status = statusFor(taxiService, 'in progress')
  trip.started = Date.now()
  steer(world, driver)
  return trip
}

/**
 * Looks for the passenger by id, then by phone number, and adds a guest only if neither helps.
 * With a user_id the result of riderOf is final: no guest takes the place of an id that finds
 * nobody.
 */
function passengerIn(world: World, { user_id, name, dial_code = '', phone_no = '' }: ApiRequest['params']) {
  if (user_id) return riderOf(world, user_id)
  const phone = { dial_code: String(dial_code), phone_number: String(phone_no) }
  // Without a number the search is skipped. Guests can be added with an empty number, and an empty
  // search might match one of them.
  const known = phone_no ? riderWithPhone(world, phone) : undefined
  return known ?? addGuest(world, { first_name: String(name ?? 'Passenger'), ...phone })
}

const routes: Route[] = [
  {
    method: 'POST',
    path: 'v3.2/trip/manual_start',
    needs: [
      'driver_id',
      'pickup_latitude',
      'pickup_longitude',
      'payment_mode',
      'vehicle_id',
      'vehicle_type_id',
    ],
    isAboutRider: true,
    answer(world, { params }, driver) {
      const vehicleType = Number(params.vehicle_type_id)
      // This also catches a type that is no number: NaN is not in the driver's offer.
      if (!offerOf(driver, SERVICE.taxi).includes(vehicleType))
        return refusal('You do not drive this vehicle type', VEHICLE_MISSING)
      const hindrance = hindranceOf(world, driver)
      if (hindrance) return hindrance
      const pickup = placeIn(params, 'pickup')
      // passengerIn can add a guest, so it runs only after the checks above have passed and the
      // pickup is known. Otherwise a refused call would leave a guest behind.
      const rider = pickup && passengerIn(world, params)
      if (!rider) return refusal('Who gets in, and where?')
      const dropoff = pricedGoalsIn(world).get(driver)
      // An unknown destination is left out altogether instead of being passed as undefined, so
      // bookingOf sees no wish for it.
      const trip = setOut(world, driver, { rider, pickup, ...(dropoff && { dropoff }) }, { vehicleType })
      trip.details.isManual = true
      return success({ id: trip.id })
    },
  },
  {
    method: 'POST',
    path: 'v3.2/trip/token_booking',
    needs: ['driver_id', 'vehicle_id', 'token'],
    answer(world, { params }, driver) {
      const token = tokensIn(world).get(String(params.token))
      // A driver who sends the token again during the trip gets the same trip, not a second one.
      // This must precede the next two checks: the token already has a trip, and that trip makes
      // the driver busy.
      if (token?.trip?.driver === driver && !isOver(token.trip)) return success({ trip_id: token.trip.id })
      if (!token || token.trip) return refusal('No data found', NOTHING_FOUND)
      const hindrance = hindranceOf(world, driver)
      if (hindrance) return hindrance
      // The trip begins where the car stands. Storing it in the token marks the token as used.
      token.trip = setOut(world, driver, { pickup: positionOf(phoneIn(world).car), dropoff: token.dropoff })
      return success({ trip_id: token.trip.id })
    },
  },
  {
    method: 'GET',
    path: '/tokens/:token',
    for: 'anyone',
    async answer(world, { params }) {
      // Only a token in the map gets a picture. For token 1234 the code contains the text
      // Taxi:#1234.
      if (!tokensIn(world).has(String(params.token))) return problem(404, 'There is no such token')
      return file(
        'image/svg+xml',
        await QRCode.toString(`Taxi:#${params.token}`, { type: 'svg', width: 320 }),
      )
    },
  },
]

/** Taxi trips that begin without a request: with a passenger from the street, or with a token. */
export const street: Feature = {
  title: 'Tokens',
  routes,
  actions: [
    {
      name: 'token',
      label: 'Sell a token for a taxi trip',
      fields: () => ({ token: '', to: 'Central Station' }),
      labels: { token: 'four digits, or any' },
      choices: { to: placeNames },
      // Undefined means that the action is open. Any setting other than exactly 'Y' blocks it.
      hindrance: world =>
        companyIn(world).settings.tm_002 === 'Y' ? undefined : 'The company has no token booking',
      run(world, { token, to = '' }) {
        // The upper bound of randomInt is exclusive, so a drawn token lies between 1000 and 9999.
        // A typed one may begin with zeros, such as 0042, and keeps them because tokens stay
        // strings.
        const digits = token || String(randomInt(1000, 10_000))
        if (!/^\d{4}$/.test(digits)) throw new Error('A token has four digits')
        // Digits that are already in the map get a new entry without a trip, which replaces the
        // old one.
        tokensIn(world).set(digits, { dropoff: stopNamed(to) })
        return { token: digits }
      },
    },
  ],
  panels: [
    {
      title: 'Tokens',
      columns: ['Token', 'To', 'Trip', 'To be scanned'],
      rows: world =>
        [...tokensIn(world)].map(([digits, { dropoff, trip }]) => [
          digits,
          dropoff.name ?? '',
          trip?.id ?? 'not used yet',
          { text: 'QR code', href: `/tokens/${digits}` },
        ]),
    },
  ],
}
