/*
 * Lets the desk play the rider's side of taxi trips and send reminders. The request action
 * receives a finished booking and adds the wishes from its form; the destination and waiting
 * actions find an existing trip by the name in their trip field, which is preset to LAST. Shared
 * helpers supply the actions for agreeing and reminding.
 */
import type { DeskAction } from '../../core/DeskAction.ts'
import { sendPush } from '../../core/push.ts'
import { steer } from '../../jobs/autopilot.ts'
import { runningJobs } from '../../jobs/Job.ts'
import { jobNamed, LAST, placeNames, requestAction, stopNamed, withoutJob } from '../../jobs/jobActions.ts'
import { offer, tell } from '../../jobs/offers.ts'
import { agreeAction } from '../../jobs/proposals.ts'
import { remindAction } from '../../jobs/reminders.ts'
import { PRICED_BY } from './taxiFares.ts'
import type { Wishes } from './trips.ts'
import { bookTrip, estimate, recordOf, taxiService } from './trips.ts'

export const tripActions: DeskAction[] = [
  requestAction({
    service: taxiService.type,
    name: 'request',
    label: 'Let a rider ask for a taxi',
    fields: { price: 'distance and time', passengers: 1, luggage: 0, promo: 0, fromQueue: 'N' },
    labels: { fromQueue: 'from the queue', promo: 'promo code worth' },
    choices: { price: Object.keys(PRICED_BY) },
    // Number turns the form's values into what Wishes expects. The cast of the price relies on the
    // choices above, which are the keys of PRICED_BY.
    async run(world, driver, booking, { price, passengers, luggage, promo, fromQueue }) {
      const trip = bookTrip(world, driver, booking, {
        price: price as Wishes['price'],
        passengers: Number(passengers),
        luggage: Number(luggage),
        promo: Number(promo),
      })
      // From the queue the trip goes out under another event; undefined leaves the choice to
      // offer.
      await offer(world, trip, fromQueue === 'Y' ? 'assignRequest' : undefined)
      return recordOf(trip)
    },
  }),
  {
    name: 'destination',
    label: 'Change the destination',
    fields: () => ({ trip: LAST, to: 'Central Station' }),
    choices: { to: placeNames },
    hindrance: withoutJob(taxiService),
    run(world, { trip: id, to = '' }) {
      const trip = jobNamed(world, id, taxiService)
      trip.booking.dropoff = stopNamed(to)
      // The booking gets its new destination first, so that the estimate is renewed with it in
      // place.
      estimate(world, trip)
      sendPush(world, { type: 'destination_change', title: 'New destination', message: to })
      // Only the first running job may move the car. A change to any other trip alters its data
      // but leaves the current drive alone.
      if (runningJobs(world, trip.driver)[0] === trip) steer(world, trip.driver)
      return recordOf(trip)
    },
  },
  agreeAction('agree', taxiService),
  remindAction(taxiService, { name: 'remind', label: 'Remind of a scheduled trip', event: 'Sreminder' }),
  {
    name: 'waiting',
    label: 'Ask for the waiting times as the rider',
    fields: () => ({ trip: LAST }),
    hindrance: withoutJob(taxiService),
    run(world, { trip: id }) {
      const trip = jobNamed(world, id, taxiService)
      // The message names the rider as its sender.
      return tell(world, trip, 'onWaitingTimer', { from_id: trip.booking.rider.user.id })
    },
  },
]
