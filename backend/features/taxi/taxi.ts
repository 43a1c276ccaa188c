/*
 * Joins the taxi routes, desk actions and offer into one feature; its send books a trip from
 * bookingOf without special wishes and hands it straight to offer.
 */
import type { Feature } from '../../core/Feature.ts'
import { SERVICE } from '../../core/services.ts'
import { bookingOf, offer } from '../../jobs/offers.ts'
import { taxiFareRoutes } from './taxiFares.ts'
import { tripActions } from './tripActions.ts'
import { tripListRoutes } from './tripLists.ts'
import { tripRoutes } from './tripRoutes.ts'
import { bookTrip } from './trips.ts'

export const taxi: Feature = {
  title: 'Taxi',
  routes: [...tripRoutes, ...tripListRoutes, ...taxiFareRoutes],
  actions: tripActions,
  offer: {
    service: SERVICE.taxi,
    send: (world, driver) => offer(world, bookTrip(world, driver, bookingOf(world))),
  },
}
