/*
 * Gives the desk its control over jobs: a form that requests a driver, actions that cancel,
 * reassign, re-offer or chat about a job, and a table of the jobs. `requestAction` turns the
 * form's text fields into a booking and hands it to the service's own `run`, which creates the
 * job. The other actions find an existing job with `jobNamed` and change it in place. Whenever a
 * driver loses a job, `callOff` or `handOver` changes the job first and then lets the autopilot
 * redirect the car and plan the next request. Telling the driver is a separate, later step, which
 * the desk can leave out.
 */
import { listenersIn } from '../core/broker.ts'
import { settingLabels } from '../core/companySettings.ts'
import type { DeskAction } from '../core/DeskAction.ts'
import type { Driver } from '../core/drivers.ts'
import { driversIn, driverWithId } from '../core/drivers.ts'
import type { Panel } from '../core/Feature.ts'
import { sendPush } from '../core/push.ts'
import { ridersIn } from '../core/riders.ts'
import type { World } from '../core/World.ts'
import { findPlace } from '../town/places.ts'
import { townPlaces } from '../town/townPlaces.ts'
import { expectRequest, PAUSE, steer } from './autopilot.ts'
import type { Booking, Job, Service, Stage, Stop } from './Job.ts'
import { isOf, isOver, jobsIn, payments, stageOf, statusFor } from './Job.ts'
import { bookingOf, offer, tell } from './offers.ts'

const ANY = ''

export const placeNames = townPlaces.map(({ name }) => name)

export function stopNamed(name: string): Stop {
  const place = findPlace(name)
  // An unknown name ends the action here, before anything is booked.
  if (!place) throw new Error(`There is no "${name}"`)
  return { name, ...place }
}

/** In a field of the desk, this stands for the id of the last job. */
export const LAST = 'the last'

/** The job that a field names. With `service` it must be a job of that service. */
export function jobNamed<Details>(world: World, id = LAST, service?: Service<Details>): Job<Details> {
  // The service is filtered before the job is picked, so "the last" means the last of that
  // service: after ride 7 and parcel 8, asking for a ride gives 7. Ids are compared as text
  // because the desk's fields are text. Made-up jobs of the past are not in `jobsIn` and cannot be
  // named.
  const jobs = jobsIn(world).filter((job): job is Job<Details> => !service || isOf(service, job))
  const job = id === LAST ? jobs.at(-1) : jobs.find(each => String(each.id) === id)
  if (!job) throw new Error(`There is no trip ${id}`)
  return job
}

/** The hindrance for actions that need a job which is not over. */
export const withoutJob = (service?: Service) => (world: World) =>
  jobsIn(world).some(job => !isOver(job) && (!service || isOf(service, job))) ? undefined : 'No trip is open'

/** The drivers who are online for a service and have a live link. */
const waitingFor = (world: World, service: number) =>
  driversIn(world).filter(
    ({ user, work }) => work.online.includes(service) && listenersIn(world).has(String(user.id)),
  )

/**
 * What `run` returns is passed on as the result of the action. It also gets the raw fields, as the
 * booking does not hold those that belong to one service.
 */
type Request = Pick<DeskAction, 'name' | 'label' | 'labels' | 'choices'> & {
  /** The code of its service. */
  service: number
  /** The fields of this service, besides those that all services have. */
  fields: Record<string, string | number>
  run(world: World, driver: Driver, booking: Booking, fields: Record<string, string>): unknown
}

/** The desk's form with which a customer asks for a driver. */
export const requestAction = ({ service, fields, labels, choices, run, ...action }: Request): DeskAction => ({
  ...action,
  // Worked out each time, since the drivers online change. The proposed driver is the first who
  // waits for this service, otherwise the first with a live link, otherwise 1. The service's
  // fields come last and can replace a default. Its labels and choices are merged in the same way.
  fields: world => ({
    driver: waitingFor(world, service)[0]?.user.id ?? [...listenersIn(world).keys()][0] ?? '1',
    rider: ANY,
    payment: 'cash',
    pickup: ANY,
    stop: ANY,
    dropoff: ANY,
    notes: '',
    scheduled: 'N',
    minutes: 30,
    broadcast: 'N',
    accepted: 'N',
    told: 'Y',
    seconds: 30,
    tip: 0,
    ...fields,
  }),
  labels: {
    scheduled: 'for later',
    minutes: 'minutes later',
    broadcast: 'into the list of open jobs',
    accepted: 'already accepted',
    told: 'the driver is told',
    seconds: 'seconds to answer',
    ...labels,
  },
  choices: {
    rider: [ANY, 'Rosa', 'Sam', 'Tara'],
    payment: Object.keys(payments),
    pickup: [ANY, ...placeNames],
    stop: [ANY, ...placeNames],
    dropoff: [ANY, ...placeNames],
    ...choices,
  },
  hindrance: world => (waitingFor(world, service).length > 0 ? undefined : 'No driver is online for this'),
  run(world, given) {
    const { pickup, stop, dropoff } = given
    // Without a match this is undefined, and the booking below then gets no rider from the form.
    const rider = ridersIn(world).find(({ user }) => user.first_name === given.rider)
    // A rider or place that was not chosen adds no key at all, which leaves it to `bookingOf`. The
    // other fields are text and are converted here: "Y" and "N" to booleans, the numbers with
    // `Number`. Note that `isUntold` is the reverse of the field `told`.
    const booking = bookingOf(world, {
      ...(rider && { rider }),
      ...(pickup && { pickup: stopNamed(pickup) }),
      ...(stop && { stops: [stopNamed(stop)] }),
      ...(dropoff && { dropoff: stopNamed(dropoff) }),
      payment: given.payment as Booking['payment'],
      notes: given.notes,
      isScheduled: given.scheduled === 'Y',
      minutesAhead: Number(given.minutes),
      isBroadcast: given.broadcast === 'Y',
      isAccepted: given.accepted === 'Y',
      isUntold: given.told === 'N',
      timeOut: Number(given.seconds),
      tip: Number(given.tip),
    })
    return run(world, driverWithId(world, given.driver), booking, given)
  },
})

/** Ends a job from outside, so that the driver is free again. The caller has to tell the driver. */
export function callOff(world: World, job: Job, stage: Stage): void {
  // The status has to change before `steer`, which picks the car's next place from the driver's
  // running jobs and would otherwise still count this one. If another job remains, the car heads
  // for that; if not, it stops.
  job.status = statusFor(job.service, stage)
  steer(world, job.driver)
  // Replaces any request already planned, so the driver has the full 15 seconds before the next
  // look.
  expectRequest(world, job.driver, PAUSE.answered)
}

/** Gives the job to another driver. */
function handOver(world: World, job: Job): void {
  // Kept before the job changes hands, because the car and the next request below concern the
  // driver who loses the job.
  const { driver } = job
  // Takes the first other driver in the list. If there is no other, the job stays where it is.
  job.driver = driversIn(world).find(other => other !== driver) ?? driver
  steer(world, driver)
  expectRequest(world, driver, PAUSE.answered)
}

/**
 * Without a `stage` the job does not end but moves to another driver.
 */
type Canceller = { stage?: Stage; announce(world: World, job: Job): unknown }

/** Everyone who can take a job away from the driver, and how the driver is told. */
const cancellers = {
  'the rider': {
    stage: 'cancelled by the rider',
    // Each service names its own events, so the cancellers work for any kind of job.
    announce: (world, job) => tell(world, job, job.service.events.cancelledByRider),
  },
  'an administrator': {
    stage: 'cancelled by an administrator',
    announce: (world, job) => tell(world, job, job.service.events.cancelledByAdmin),
  },
  'nobody, as no driver was found': { stage: 'missed', announce: () => undefined },
  'an administrator, who sends another driver': {
    // By now `handOver` has already changed `job.driver`, so this message is about a trip that is
    // no longer assigned to the driver who had it.
    announce: (world, job) =>
      sendPush(world, {
        type: 'driver_change',
        title: 'Another driver',
        message: `Trip ${job.id} goes to somebody else`,
        data: JSON.stringify(job.service.naming(job)),
      }),
  },
} satisfies Record<string, Canceller>

/** The stages of a trip that still needs a driver from the dispatcher. */
const NOBODYS: Stage[] = ['offered', 'missed', 'refused']

/**
 * The forms propose `LAST` rather than an id. It is looked up when the action runs, so a job that
 * came in after the form was shown is the one that is taken.
 */
export const jobActions: DeskAction[] = [
  {
    name: 'cancel',
    label: 'Cancel a trip',
    fields: () => ({ trip: LAST, by: 'the rider', told: 'Y' }),
    labels: { told: 'the driver is told' },
    choices: { by: Object.keys(cancellers) },
    hindrance: withoutJob(),
    async run(world, { trip, by, told }) {
      const job = jobNamed(world, trip)
      // The entries have different shapes because of `satisfies`. The annotation makes `stage`
      // readable on all of them, as undefined where it is missing.
      const { stage, announce }: Canceller = cancellers[by as keyof typeof cancellers]
      if (stage) callOff(world, job, stage)
      else handOver(world, job)
      // Told only after the job has changed, so an application that asks about the job in response
      // finds the new state. If telling fails, the action fails too, but the change remains. Any
      // value except "N" counts as yes.
      if (told !== 'N') await announce(world, job)
      return { id: job.id }
    },
  },
  {
    name: 'give',
    label: 'Give a trip to another driver, and tell nobody',
    fields: () => ({ trip: LAST }),
    hindrance: withoutJob(),
    run(world, { trip }) {
      const job = jobNamed(world, trip)
      handOver(world, job)
      // Read after `handOver`, so this is the id of the new driver.
      return { id: job.id, driver: job.driver.user.id }
    },
  },
  {
    name: 'offer-again',
    label: 'Offer a trip once more, or give it to the driver',
    fields: () => ({ trip: LAST, payment: ANY, accepted: 'N', told: 'Y' }),
    labels: {
      payment: 'now paid by',
      accepted: 'he has it without a question',
      told: 'the driver is told',
    },
    choices: { payment: [ANY, ...Object.keys(payments)] },
    // Looks for a job at a stage in `NOBODYS`, not just for an open one: a missed or refused trip
    // can be offered again.
    hindrance: world =>
      jobsIn(world).some(job => NOBODYS.includes(stageOf(job))) ? undefined : 'No trip is without a driver',
    async run(world, { trip, payment, accepted, told }) {
      const job = jobNamed(world, trip)
      const { booking, service } = job
      // The booking is changed before the status and the offer, as the status depends on it and
      // `offer` receives the job with it.
      booking.isAccepted = accepted === 'Y'
      // If no payment was chosen, the earlier one stays: a cash trip remains a cash trip.
      booking.payment = (payment || booking.payment) as Booking['payment']
      // A missed trip goes back to "offered", or straight to "accepted" if the driver is not to be
      // asked. With `told` set to "N" this is all that happens, and the driver hears nothing.
      job.status = statusFor(service, booking.isAccepted ? 'accepted' : 'offered')
      if (told !== 'N') await offer(world, job)
      return { id: job.id }
    },
  },
  {
    name: 'chat',
    label: 'Write to the driver as the rider',
    fields: () => ({ trip: LAST, text: 'I am at the door', sender: '' }),
    labels: { sender: "another sender's id" },
    hindrance: withoutJob(),
    run(world, { trip, text, sender }) {
      const job = jobNamed(world, trip)
      // A sender's id from the form takes the place of the rider's, so the message can seem to
      // come from somebody other than the rider of this trip.
      return tell(world, job, 'ReceiveMessage', {
        message: text,
        from_id: sender || job.booking.rider.user.id,
      })
    },
  },
]

export const jobPanel: Panel = {
  title: 'Jobs',
  columns: ['Number', 'Service', 'Driver', 'Stage', 'Payment', 'Amount', 'Distance', 'Way'],
  // `toReversed` makes a copy, which matters because `LAST` relies on the order of the world's own
  // list. Amount and distance stay blank until the job has takings. Rounding through `Number`
  // drops trailing zeros: 2.5004 becomes "2.500" and is shown as 2.5. The picture is linked only
  // if the path has at least one point.
  rows: world =>
    jobsIn(world)
      .toReversed()
      .map(job => [
        job.id,
        settingLabels[`service_${job.service.type}`] ?? '',
        job.driver.user.first_name,
        stageOf(job),
        job.booking.payment,
        job.takings?.amount ?? '',
        job.takings ? Number(job.takings.distance.toFixed(3)) : '',
        job.path?.length ? { text: 'picture', href: `/pictures/paths/${job.id}` } : '',
      ]),
}
