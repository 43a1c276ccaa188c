import type { DeskAction } from '../../core/DeskAction.ts'
import { sendPush } from '../../core/push.ts'
import type { World } from '../../core/World.ts'
import { expectRequest, PAUSE, steer } from '../../jobs/autopilot.ts'
import { findPlace } from '../../town/places.ts'
import { townPlaces } from '../../town/townPlaces.ts'
import { PRICED_BY } from './taxiFares.ts'
import { offer, tell } from './tripEvents.ts'
import { changeDropoff, payments, runningTrips, STATUS, type Trip } from './trips.ts'

const ANY = ''
const places = townPlaces.map(({ name }) => name)

function placeNamed(name: string) {
  const place = findPlace(name)
  if (!place) throw new Error(`There is no "${name}"`)
  return { name, ...place }
}

const LAST = 'the last'

function tripNamed({ trips }: World, id = LAST): Trip {
  const trip = id === LAST ? [...trips.values()].at(-1) : trips.get(id)
  if (!trip) throw new Error(`There is no trip ${id}`)
  return trip
}

/** Those who can end a trip, and how the driver hears of it. */
const cancellers = {
  'the rider': { status: STATUS['cancelled by the rider'], event: 'onUserCancel' },
  'an administrator': { status: STATUS['cancelled by an administrator'], event: 'onAdminCancel' },
  'an administrator, who sends another driver': {
    status: STATUS['cancelled by an administrator'],
    event: undefined,
  },
}

const bySender = (world: World, trip: Trip, text: string, sender: string) =>
  tell(world, trip, 'ReceiveMessage', { message: text, from_id: sender || trip.record.user_id })

export const tripActions: DeskAction[] = [
  {
    name: 'request',
    label: 'Let a rider ask for a taxi',
    fields: () => ({
      driver: '1',
      rider: ANY,
      payment: 'cash',
      price: 'distance and time',
      pickup: ANY,
      stop: ANY,
      dropoff: ANY,
      passengers: 1,
      luggage: 0,
      notes: '',
      scheduled: 'N',
      fromQueue: 'N',
      accepted: 'N',
      seconds: 30,
      promo: 0,
      tip: 0,
    }),
    labels: {
      scheduled: 'for later',
      fromQueue: 'from the queue',
      accepted: 'already accepted',
      seconds: 'seconds to answer',
      promo: 'promo code worth',
    },
    choices: {
      rider: [ANY, 'Rosa', 'Sam', 'Tara'],
      payment: Object.keys(payments),
      price: Object.keys(PRICED_BY),
      pickup: [ANY, ...places],
      stop: [ANY, ...places],
      dropoff: [ANY, ...places],
    },
    async run(world, { pickup, stop, dropoff, ...fields }) {
      const driver = world.drivers.find(({ user }) => String(user.id) === fields.driver)
      if (!driver) throw new Error(`There is no driver ${fields.driver}`)
      const rider = world.riders.find(({ user }) => user.first_name === fields.rider)
      const trip = await offer(
        world,
        driver,
        {
          ...(rider && { rider }),
          ...(pickup && { pickup: placeNamed(pickup) }),
          ...(stop && { stops: [placeNamed(stop)] }),
          ...(dropoff && { dropoff: placeNamed(dropoff) }),
          payment: fields.payment as keyof typeof payments,
          price: fields.price as keyof typeof PRICED_BY,
          passengers: Number(fields.passengers),
          luggage: Number(fields.luggage),
          notes: fields.notes,
          isScheduled: fields.scheduled === 'Y',
          isAccepted: fields.accepted === 'Y',
          timeOut: Number(fields.seconds),
          promo: Number(fields.promo),
          tip: Number(fields.tip),
        },
        fields.fromQueue === 'Y' ? 'assignRequest' : 'onNewRequest',
      )
      if (fields.accepted === 'Y') steer(world, driver)
      return trip.record
    },
  },
  {
    name: 'cancel',
    label: 'Cancel a trip',
    fields: () => ({ trip: LAST, by: 'the rider' }),
    choices: { by: Object.keys(cancellers) },
    async run(world, { trip: id, by }) {
      const trip = tripNamed(world, id)
      const { status, event } = cancellers[by as keyof typeof cancellers]
      trip.record.trip_status = status
      if (event) await tell(world, trip, event, {})
      else
        sendPush(world, {
          type: 'driver_change',
          title: 'Another driver',
          message: `Trip ${trip.record.trip_number} goes to somebody else`,
          data: JSON.stringify({ trip_id: trip.record.id }),
        })
      steer(world, trip.driver)
      expectRequest(world, trip.driver, PAUSE.answered)
      return trip.record
    },
  },
  {
    name: 'chat',
    label: 'Write to the driver as the rider',
    fields: () => ({ trip: LAST, text: 'I am at the door', sender: '' }),
    labels: { sender: "another sender's id" },
    run: (world, { trip, text = '', sender = '' }) => bySender(world, tripNamed(world, trip), text, sender),
  },
  {
    name: 'destination',
    label: 'Change the destination',
    fields: () => ({ trip: LAST, to: 'Central Station' }),
    choices: { to: places },
    run(world, { trip: id, to = '' }) {
      const trip = tripNamed(world, id)
      changeDropoff(world, trip, placeNamed(to))
      sendPush(world, { type: 'destination_change', title: 'New destination', message: to })
      if (runningTrips(world, trip.driver)[0] === trip) steer(world, trip.driver)
      return trip.record
    },
  },
  {
    name: 'agree',
    label: 'Answer what the driver proposes',
    fields: () => ({ trip: LAST, agree: 'Y' }),
    run(world, { trip: id, agree }) {
      const trip = tripNamed(world, id)
      const { change } = trip
      if (!change) throw new Error('The driver has proposed nothing')
      trip.change = undefined
      const isVehicle = change.vehicle_type_id !== undefined
      if (agree !== 'Y')
        return tell(world, trip, isVehicle ? 'CancelVehicleTypeChange' : 'CancelLuggageChange', {})
      Object.assign(trip.record, change)
      return sendPush(world, {
        type: isVehicle ? 'vehicletype_change' : 'luggage_change',
        title: 'The rider agrees',
        message: `His trip costs ${trip.record.est_trip_amount} now`,
        data: '{}',
      })
    },
  },
  {
    name: 'waiting',
    label: 'Ask for the waiting times as the rider',
    fields: () => ({ trip: LAST }),
    run(world, { trip: id }) {
      const trip = tripNamed(world, id)
      return tell(world, trip, 'onWaitingTimer', { from_id: trip.record.user_id })
    },
  },
]
