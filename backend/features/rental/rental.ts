/*
 * Makes rentals a feature with its routes, its desk actions and its way of offering a ride. The
 * desk's request and the general offer both book with bookRental and pass the result to offer. The
 * request turns its form into wishes first, while the general offer passes none.
 */
import type { Feature } from '../../core/Feature.ts'
import { SERVICE } from '../../core/services.ts'
import { requestAction } from '../../jobs/jobActions.ts'
import { bookingOf, offer } from '../../jobs/offers.ts'
import { agreeAction } from '../../jobs/proposals.ts'
import { remindAction } from '../../jobs/reminders.ts'
import { packages, rentalFareRoutes } from './rentalFares.ts'
import { rentalRoutes } from './rentalRoutes.ts'
import type { Wishes } from './rentals.ts'
import { bookRental, recordOf, rentalService } from './rentals.ts'

const request = requestAction({
  service: SERVICE.rental,
  name: 'rental-request',
  label: 'Let a rider hire a car',
  fields: { package: 'hourly', units: 1, open: 'N', meter: 'N', passengers: 1, luggage: 0 },
  labels: { units: 'hours or days', open: 'without a destination', meter: "priced by the driver's meter" },
  choices: { package: Object.keys(packages) },
  async run(world, driver, booking, fields) {
    // The form answers 'Y' or 'N' and may give numbers as text, so each field is converted here.
    // The cast of the package relies on the choices above, which are the keys of packages.
    const rental = bookRental(world, driver, booking, {
      package: fields.package as Wishes['package'],
      units: Number(fields.units),
      isOpenEnded: fields.open === 'Y',
      isMetered: fields.meter === 'Y',
      passengers: Number(fields.passengers),
      luggage: Number(fields.luggage),
    })
    // The record is made only after the offer has settled; if the offer fails, run rejects and
    // returns none.
    await offer(world, rental)
    return recordOf(rental)
  },
})

export const rental: Feature = {
  title: 'Rental',
  routes: [...rentalRoutes, ...rentalFareRoutes],
  actions: [
    request,
    agreeAction('rental-agree', rentalService),
    remindAction(rentalService, {
      name: 'rental-remind',
      label: 'Remind of a scheduled rental',
      event: 'RSreminder',
    }),
  ],
  offer: {
    service: SERVICE.rental,
    send: (world, driver) => offer(world, bookRental(world, driver, bookingOf(world))),
  },
}
