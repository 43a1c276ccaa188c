/*
 * Joins the food routes, desk actions and order panel into one feature, and gives it a sender that
 * books an order at a nearby vendor and offers it to the driver.
 */
import { phoneIn, positionOf } from '../../core/car.ts'
import type { Driver } from '../../core/drivers.ts'
import type { Feature } from '../../core/Feature.ts'
import { SERVICE } from '../../core/services.ts'
import type { World } from '../../core/World.ts'
import { bookingOf, metresBetween, offer } from '../../jobs/offers.ts'
import { orderActions, orderPanel } from './orderActions.ts'
import { orderRoutes } from './orderRoutes.ts'
import { bookOrder, ordersIn } from './orders.ts'
import { vendors } from './vendors.ts'

/** Sends an order from one of the two vendors that are nearest to the car. They take turns. */
function orderNearby(world: World, driver: Driver): Promise<void> {
  const car = positionOf(phoneIn(world).car)
  const places = vendors
    .map(({ place }) => place)
    .sort((a, b) => metresBetween(a, car) - metresBetween(b, car))
  // The count of orders so far picks the place: after 4 orders the nearest vendor, after 5 the
  // second nearest. Orders booked in other ways count too, so they also shift the turn.
  const booking = bookingOf(world, { pickup: places[ordersIn(world).length % 2] })
  return offer(world, bookOrder(world, driver, booking))
}

export const food: Feature = {
  title: 'Food',
  routes: orderRoutes,
  actions: orderActions,
  panels: [orderPanel],
  offer: { service: SERVICE.food, send: orderNearby },
}
