/*
 * Reckons taxi fares and answers what a trip would cost. fareOf turns a trip's data and a ride
 * into a total with all its parts. The pricing route calls it for each taxi type over a planned
 * way, so a quote follows the same rules as a receipt. That route also keeps the destination asked
 * for, per world and driver, for a street trip that may follow.
 */
import { surgeAt } from '../../core/areas.ts'
import type { Driver } from '../../core/drivers.ts'
import { type ApiRequest, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'
import { typesFor } from '../../core/vehicles.ts'
import { perWorld, type World } from '../../core/World.ts'
import { plan, rounded } from '../../jobs/measures.ts'
import {
  type Drive,
  extraPrices,
  extrasOf,
  feesOf,
  type PricedRide,
  seats,
  sumOf,
  taxesOf,
  taxesOn,
} from '../../jobs/rideFares.ts'
import type { Place } from '../../town/town.ts'

/** How a fare comes about. */
export const PRICED_BY = { 'distance and time': 1, 'fixed price': 2, meter: 3 } as const

/** The prices for each vehicle type: distances in the company's unit, times in minutes. */
const priceLists: Record<number, PriceList> = {
  1: { base_fare: 3, minimum_fare: 3.5, base_km: 0, charge_per_kilometer: 2, ride_time_charge: 0.25 },
  2: { base_fare: 5, minimum_fare: 9, base_km: 1, charge_per_kilometer: 2.2, ride_time_charge: 0.4 },
}

/**
 * The pricing answer spreads a whole list into its reply, so these keys are also field names that
 * the application receives.
 */
type PriceList = Record<
  'base_fare' | 'minimum_fare' | 'base_km' | 'charge_per_kilometer' | 'ride_time_charge',
  number
>

/** The price of a minute for which the car waits. */
const WAITING = 0.5

/** The data of a trip on which its fare depends. */
export type Priced = PricedRide & { promo: number }

export type Ride = Drive & {
  /** The minutes for which the car had to wait on the way. */
  waited?: number
}

/** A fare with all its parts, as the driver's receipt shows it. */
export type Fare = ReturnType<typeof fareOf>

/**
 * Builds the fare in layers. The basic price comes from the list or is given; surge, waiting and
 * extras make it the trip amount; tolls, taxes and fees are then added and the promo is taken off.
 * The parts are rounded one by one, so the sums are made of the amounts shown.
 */
export function fareOf(world: World, trip: Priced, ride: Ride) {
  const { minutes, distance, waited = 0, tolls = 0, price } = ride
  const money = (amount: number) => rounded(world, amount)
  // A vehicle type without a list of its own is priced like type 1.
  const list = priceLists[trip.vehicle_type_id] ?? priceLists[1]
  if (!list) throw new Error('There is no price list')

  // The base fare covers the first base_km. For type 2, a distance of 5 costs (5 - 1) * 2.2 = 8.8,
  // and one of 0.5 costs 0, since Math.max keeps it from going negative.
  const byDistance = money(Math.max(distance - list.base_km, 0) * list.charge_per_kilometer)
  const byTime = money(minutes * list.ride_time_charge)
  // For type 1, a distance of 10 in 20 minutes gives 3 + 20 + 5 = 28.
  const measured = list.base_fare + byDistance + byTime
  // A rider who pays the minimum gets a fare without parts.
  const hasParts = price === undefined && measured >= list.minimum_fare
  // A given price stands as it is, even below the minimum. Otherwise the minimum applies: type 2
  // with a distance of 1 and 5 minutes measures 5 + 0 + 2 = 7, so the rider pays 9 and distance
  // and time are shown as 0.
  const basic = price ?? Math.max(measured, list.minimum_fare)
  // Only the part above the basic price: 28 with a factor of 1.5 gives 14. A given price bears no
  // surge.
  const surge = price === undefined ? money(basic * (trip.surge - 1)) : 0
  const waiting = money(waited * WAITING)
  const extras = extrasOf(trip)
  // Waiting and extras join after the surge, so higher demand does not raise them.
  const amount = money(basic + surge + waiting + sumOf(extras))

  // Tax is reckoned on the trip amount alone, before the promo and without tolls or fees.
  const tax = taxesOn(world, amount)
  const fees = feesOf(world, trip.payment_mode)
  // The promo is capped at the trip amount: one worth 40 on a trip of 28 takes off 28. Tolls, tax
  // and fees remain to be paid.
  const promo = Math.min(trip.promo, amount)
  return {
    trip_final_amount: money(amount + tolls + sumOf(tax) + sumOf(fees) - promo),
    trip_amount: amount,
    base_fare: price ?? list.base_fare,
    minimum_fare: list.minimum_fare,
    distance_fare: hasParts ? byDistance : 0,
    time_fare: hasParts ? byTime : 0,
    trip_wait_time_amount: waiting,
    trip_extracharge_amount: 0,
    surge_fare: surge,
    trip_tolls_amount: tolls,
    trip_tax_amount: money(sumOf(tax)),
    discount: 0,
    promocode_discount: promo,
    addition_discount_amount: 0,
    trip_commision_amount: 0,
    calculation_method: trip.price_type,
    transaction_charges_amount: sumOf(fees),
    other_charges: [...extras.map(extra => ({ ...extra, transaction_charge: 'N' })), ...fees],
    trip_distance: distance,
    trip_time: minutes,
    charge_per_kilometer: list.charge_per_kilometer,
    ride_time_charge: list.ride_time_charge,
    taxes: tax,
  }
}

/**
 * A missing coordinate becomes NaN, which is falsy just like 0, so either one gives undefined
 * instead of half a place.
 */
export function placeIn(params: ApiRequest['params'], role: 'pickup' | 'dropoff'): Place | undefined {
  const [latitude, longitude] = [Number(params[`${role}_latitude`]), Number(params[`${role}_longitude`])]
  return latitude && longitude ? { latitude, longitude } : undefined
}

/**
 * The destination of the last passenger for whom a driver has asked the price. The autopilot drives there, although the
 * trip's record names no destination until the end.
 */
export const pricedGoalsIn = perWorld(() => new Map<Driver, Place | undefined>())

function stopsOf(params: ApiRequest['params']): Place[] {
  // The stops between arrive as JSON text. A missing or empty parameter counts as an empty list;
  // text that is not JSON makes the parser throw.
  const between: { latitude: unknown; longitude: unknown }[] = JSON.parse(String(params.way_points || '[]'))
  return [
    placeIn(params, 'pickup'),
    ...between.map(stop => ({ latitude: Number(stop.latitude), longitude: Number(stop.longitude) })),
    placeIn(params, 'dropoff'),
  ].filter(stop => stop !== undefined)
}

export const taxiFareRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/trip/pricing',
    needs: ['pickup_latitude', 'pickup_longitude'],
    answer(world, { params }, driver) {
      const stops = stopsOf(params)
      const [pickup] = stops
      if (!pickup) return refusal('Where does the trip begin?')
      // Stored even if it is undefined, so a query without a destination clears the goal of an
      // earlier one.
      pricedGoalsIn(world).set(driver, placeIn(params, 'dropoff'))
      const surge = surgeAt(world, pickup)
      const calculation_method = PRICED_BY['distance and time']
      return success({
        cab_type_list: typesFor(SERVICE.taxi).map(({ id, title }) => {
          // Nothing is known of the passenger yet, so the quote assumes one person without luggage
          // or promo code.
          const trip = {
            vehicle_type_id: id,
            price_type: calculation_method,
            payment_mode: 1,
            no_of_passenger: 1,
            trip_luggage: 0,
            surge,
            promo: 0,
          }
          const fare = fareOf(world, trip, plan(world, stops))
          // The quoted amount is trip_amount, not the final one, so the tax stands beside it and
          // is not included.
          return {
            id,
            title,
            calculation_method,
            ...seats,
            final_fare: {
              amount: fare.trip_amount,
              distance_fare: fare.distance_fare,
              time_fare: fare.time_fare,
              surge_fare: fare.surge_fare,
              booking_fee: 0,
              tax_amount: fare.trip_tax_amount,
              discount: 0,
              other_charges: fare.other_charges,
            },
            zone_price_applied: 'N',
            pricing: {
              ...priceLists[id],
              pricing_schema: 1,
              calculation_method,
              ...extraPrices,
            },
          }
        }),
        surge_price: { multiplier: surge, flat_price: 0 },
        tax_list: taxesOf(world),
      })
    },
  },
  {
    method: 'GET',
    path: 'v3.2/vehicle/type/:company_id',
    needs: ['service_type_id'],
    // The service in the query selects the types, so this answer is not limited to taxis.
    answer: (_, { params }) =>
      success({
        vehicle_type_list: typesFor(params.service_type_id).map(({ id, title }) => ({ id, title, ...seats })),
      }),
  },
]
