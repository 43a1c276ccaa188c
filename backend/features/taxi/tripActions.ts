import type { DeskAction } from '../../core/DeskAction.ts'
import { sendPush } from '../../core/push.ts'
import { steer } from '../../jobs/autopilot.ts'
import { isOf, jobsIn, runningJobs } from '../../jobs/Job.ts'
import { jobNamed, LAST, placeNames, requestAction, stopNamed, withoutJob } from '../../jobs/jobActions.ts'
import { offer, tell } from '../../jobs/offers.ts'
import { PRICED_BY } from './taxiFares.ts'
import type { Wishes } from './trips.ts'
import { bookTrip, estimate, recordOf, taxiService } from './trips.ts'

export const tripActions: DeskAction[] = [
  requestAction({
    name: 'request',
    label: 'Let a rider ask for a taxi',
    fields: { price: 'distance and time', passengers: 1, luggage: 0, promo: 0, fromQueue: 'N' },
    labels: { fromQueue: 'from the queue', promo: 'promo code worth' },
    choices: { price: Object.keys(PRICED_BY) },
    async run(world, driver, booking, { price, passengers, luggage, promo, fromQueue }) {
      const trip = bookTrip(world, driver, booking, {
        price: price as Wishes['price'],
        passengers: Number(passengers),
        luggage: Number(luggage),
        promo: Number(promo),
      })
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
      estimate(world, trip)
      sendPush(world, { type: 'destination_change', title: 'New destination', message: to })
      if (runningJobs(world, trip.driver)[0] === trip) steer(world, trip.driver)
      return recordOf(trip)
    },
  },
  {
    name: 'agree',
    label: 'Answer what the driver proposes',
    fields: () => ({ trip: LAST, agree: 'Y' }),
    hindrance: world =>
      jobsIn(world).some(job => isOf(taxiService, job) && job.details.change)
        ? undefined
        : 'Nothing is proposed',
    run(world, { trip: id, agree }) {
      const trip = jobNamed(world, id, taxiService)
      const { change } = trip.details
      if (!change) throw new Error('The driver has proposed nothing')
      trip.details.change = undefined
      const isVehicle = change.vehicleType !== undefined
      if (agree !== 'Y')
        return tell(world, trip, isVehicle ? 'CancelVehicleTypeChange' : 'CancelLuggageChange')
      Object.assign(trip.details, change)
      return sendPush(world, {
        type: isVehicle ? 'vehicletype_change' : 'luggage_change',
        title: 'The rider agrees',
        message: `His trip costs ${change.estimate} now`,
        data: '{}',
      })
    },
  },
  {
    name: 'waiting',
    label: 'Ask for the waiting times as the rider',
    fields: () => ({ trip: LAST }),
    hindrance: withoutJob(taxiService),
    run(world, { trip: id }) {
      const trip = jobNamed(world, id, taxiService)
      return tell(world, trip, 'onWaitingTimer', { from_id: trip.booking.rider.user.id })
    },
  },
]
