import type { ServiceName } from '../../backend/core/services'
import { drive, nearestSpot, stretches } from '../../backend/town/directions'
import { findPlace } from '../../backend/town/places'
import { type Place, placeAt, town } from '../../backend/town/town'
import { type Randomness, randomnessOf } from './randomness'

export type Kind = ServiceName

/** What the jobs of each service are to the driver. In another order, each seed would give another day. */
const natures: Record<Kind, 'ride' | 'parcel' | 'load' | 'order'> = {
  taxi: 'ride',
  rental: 'ride',
  parcel: 'parcel',
  cargo: 'load',
  food: 'order',
}
export const kinds = Object.keys(natures) as Kind[]

/** How far a job has come. After each of these moments the driver has a step to take. */
export const moments = ['asked', 'accepted', 'arrived', 'aboard', 'ended'] as const
export type Moment = (typeof moments)[number]

/** What the phone may end for want of memory while its camera is open. */
const atCamera = ['page lost at the camera', 'browser lost at the camera'] as const

/** What bars the driver from more work, but not from finishing what he has in hand. */
const accountBars = ['over his limit', 'plan ended'] as const
const ofOnePage = [
  'link cut',
  'request again',
  'rubbish',
  'reply lost',
  'reply late',
  'dead spot',
  'given to him',
  'asleep',
  'clock set',
  'under a roof',
  ...accountBars,
] as const
const newPage = [
  'reload',
  'closed',
  'no active trip',
  'closed, and the clock set',
  'storage lost at the start',
] as const
/** The server ends the driver's session, and he signs in again. Another driver may have the phone in between. */
const newSession = ['session ended', 'another driver'] as const
const ofAnyPage = [...ofOnePage, 'storage lost in a sleep', ...newPage, ...newPage, ...newSession] as const

/** A driver who has left the area is barred only after some minutes, so that is not drawn at random like the others. */
const bars = ['outside the area', ...accountBars] as const

/** What happens to the driver before a step of his job, or to the reply to that step. */
export type Mishap =
  (typeof ofAnyPage)[number] | (typeof bars)[number] | (typeof atCamera)[number] | 'another destination'

/** What the driver has before him as a request rings. */
const diversions = ['the side menu', 'a question', 'his wallet', 'his bookings'] as const
export type Diversion = (typeof diversions)[number]

const cancellers = ['the rider', 'an administrator'] as const

/** A request also ends if no driver is found. Nobody is told of that. */
export const NOBODY = 'nobody, as no driver was found'

/** How the driver learns that his job is called off. */
const news = ['heard', 'unheard', 'unheard', 'missed asleep'] as const

export type Fate =
  | { end: 'cancelled'; at: 'asked'; by: typeof NOBODY; news: 'unheard' | 'missed asleep' }
  | { end: 'completed' | 'refused' | 'missed' }
  | { end: 'cancelled'; at: Moment; by: (typeof cancellers)[number]; news: (typeof news)[number] }

type Road = { from: string; to: string }

export type PlannedJob = {
  kind: Kind
  road: Road
  payment: 'cash' | 'card' | 'wallet' | 'cash and wallet'
  /** The company has given the job to the driver without asking him. */
  isAssigned: boolean
  fate: Fate
  mishaps: { at: Moment; what: Mishap }[]
  /**
   * Minutes by which somebody sets the phone's clock ahead, or back if they are negative. The tests also take their
   * choice between two ways from it.
   */
  clock: number
  /** How each handover of a delivery is proved. */
  proof: 'photo' | 'signature'
  /** In hundredths; 0 for none. */
  toll: number
  /** The stars that the driver gives his customer. 0 if he does not rate him. */
  stars: number
  diversion?: Diversion
  /** The request comes while the driver's phone sleeps. */
  isAskedAsleep: boolean
  /**
   * The dispatcher gives the job to the driver while his phone sleeps. The driver looks at it only after his time to
   * answer.
   */
  isGivenAsleep: boolean
  /** The job was given to the driver without any message. */
  isUntold?: boolean
  /** The driver has accepted it for later. */
  isBooked?: true
  /**
   * The driver ends the job without a network, drives on, and ends it again. After a minute the live link is lost, too.
   */
  deadSpot?: 'short' | 'a minute'
  /** The next job, for which the driver is asked before he has ended this one. */
  next?: PlannedJob
  /** How far this job is by then. "asked" means that the accept of this job has no reply yet. */
  nextAt?: 'asked' | 'accepted' | 'arrived' | 'aboard'
  /** The driver fetches the next order or load before he delivers this one, and so carries both. */
  isShared?: boolean
  /** The company allows no next trip, so the phone refuses this one by itself. */
  isRefusedByPhone?: boolean
  /** Once the driver has this job beside another, the page is loaded anew. */
  isReloaded?: boolean
  /** A ride, rental or parcel for which this order or load waits. */
  ride?: PlannedJob
  /** How far this order or load is by then. */
  rideAt?: 'accepted' | 'arrived' | 'aboard'
}

export type TopUp = {
  /** In hundredths. */
  amount: number
  by: 'card' | 'cash'
  isReplyLost: boolean
}

/** Another driver has the phone. Without tasks he only signs in and out. */
export type Visit = { tasks: Task[]; isSessionEnded: boolean }

/**
 * Bookings for the same hour. The driver has taken them, or was given them while his phone slept. He is reminded of all
 * at once, while the phone sleeps or a request rings. In a dead spot the server does not hear the first time that he
 * says yes.
 */
export type Hour = {
  bookings: PlannedJob[]
  isGiven: boolean
  isAsleep: boolean
  isDeadSpot: boolean
  request: PlannedJob
}

/** What the driver does next. The task with `isBreakReplyLost` is a break, in which he is offline. */
export type Task =
  { job: PlannedJob } | { hour: Hour } | { topUp: TopUp } | { isBreakReplyLost: boolean } | { visit: Visit }

const placeOf = (name: string): Place => findPlace(name) ?? town

/** Where a car can stop for this place. */
export const kerbAt = (name: string): Place => placeAt(nearestSpot(placeOf(name)).point)

/** Metres from this place to where a car can stop for it. */
export const metresToKerb = (name: string): number => nearestSpot(placeOf(name)).metresAway

/** Where a car can stop half way. Roads stay within one block, so this lies on the road. */
export function halfwayOn({ from, to }: Road): Place {
  const [one, other] = [kerbAt(from), kerbAt(to)]
  return {
    latitude: (one.latitude + other.latitude) / 2,
    longitude: (one.longitude + other.longitude) / 2,
  }
}

/** Metres that a car drives from one place to the other. */
export const metresOf = ({ from, to }: Road): number => drive(placeOf(from), placeOf(to)).distance

/** Metres. A block must be longer than this, so that the drive takes some seconds. */
const SHORTEST = 140

/** Roads stay within one block. A phone that reads its position every few seconds would cut a corner. */
const blocks = stretches.filter(({ street, ends: [from, to] }) => {
  const metres = Math.hypot(to.point[0] - from.point[0], to.point[1] - from.point[1])
  return street.name.endsWith('Street') && metres > SHORTEST
})

function roadIn({ pick, below }: Randomness): Road {
  const { street, block } = pick(blocks)
  const ends = [5 + below(10), 50 + below(35)].map(house => `${100 * block + house} ${street.name}`)
  const [from = '', to = ''] = below(2) ? ends : ends.toReversed()
  return { from, to }
}

/** Vendors have fixed places, so each order goes to a house near its vendor. */
const orderRoads: Road[] = [
  { from: 'The Copper Pot', to: '701 Grand Street' },
  { from: 'Corner Bakery', to: '501 Saffron Street' },
  { from: 'Noodle Garden', to: '401 Eastquay Street' },
]

/**
 * Whether a press at this moment tells the driver of a cancellation that he has not heard of. Otherwise he learns of it
 * when the live link has come back.
 */
export const asksAtOnce = (kind: Kind, at: Moment) =>
  at === 'asked' || (at === 'accepted' && kind !== 'food') || (at === 'arrived' && natures[kind] === 'ride')

function fateIn({ pick, below }: Randomness): Fate {
  const luck = below(100)
  if (luck < 66) return { end: 'completed' }
  if (luck < 74) return { end: 'refused' }
  if (luck < 79) return { end: 'missed' }
  if (luck < 84)
    return { end: 'cancelled', at: 'asked', by: NOBODY, news: pick(['unheard', 'missed asleep']) }
  return { end: 'cancelled', at: pick(moments.slice(0, -1)), by: pick(cancellers), news: pick(news) }
}

function momentsOf(fate: Fate): readonly Moment[] {
  if (fate.end === 'completed') return moments
  return moments.slice(0, fate.end === 'cancelled' ? moments.indexOf(fate.at) + 1 : 1)
}

const isIn = (list: readonly Mishap[], what: Mishap) => list.includes(what)

const lostCalls = ['reply lost', 'reply late', 'dead spot'] as const

function isPossible(
  what: Mishap,
  at: Moment,
  { fate, isAssigned, isAskedAsleep, stars }: PlannedJob,
): boolean {
  if (what === 'given to him') return at === 'asked' && !isAssigned && fate.end === 'completed'
  // If the server names no active trip, a request or an end screen would not open again.
  if (what === 'no active trip') return at !== 'asked' && at !== 'ended'
  if (what === 'asleep') return at !== 'ended' && fate.end !== 'missed'
  // The roof ends as the car drives off.
  if (what === 'under a roof') return at !== 'aboard' && at !== 'ended'
  // A request that comes while the phone sleeps has had a mishap already.
  if (at === 'asked' && isAskedAsleep) return isIn(lostCalls, what)
  // A request that the driver is to miss has to reach him first.
  if (what === 'link cut') return fate.end !== 'missed'
  if (isIn(accountBars, what)) return at !== 'asked'
  // Nobody waits for the answer to a refusal.
  if (what === 'reply late' && (fate.end === 'refused' || fate.end === 'missed')) return false
  // There is no call to lose if the job is the driver's already, or if he does not rate his customer.
  if (isIn(lostCalls, what)) return !(at === 'asked' && isAssigned) && !(at === 'ended' && !stars)
  // A new session has neither the request nor the end screen, and after another driver the road is gone, too.
  if (isIn(newSession, what)) return at === 'accepted' || at === 'arrived'
  // A new page cannot tell at once whether the request is old or the clock was set.
  if (what === 'closed, and the clock set') return at !== 'asked'
  // A new page may open only after the time to answer is up, and then it refuses at once.
  return !(fate.end === 'missed' && isIn(newPage, what))
}

const isNobodys = (fate: Fate) => fate.end === 'cancelled' && fate.by === NOBODY

/** Whether the driver sleeps while the job is called off at this moment. */
export const isCalledOffAsleep = (fate: Fate, at: Moment): boolean =>
  fate.end === 'cancelled' && fate.at === at && fate.news === 'missed asleep'

function jobIn(randomness: Randomness, kind: Kind, fate: Fate, mishaps: readonly Mishap[]): PlannedJob {
  const { pick, below } = randomness
  const job: PlannedJob = {
    kind,
    road: kind === 'food' ? pick(orderRoads) : roadIn(randomness),
    payment: pick(['cash', 'cash', 'card', 'wallet', 'cash and wallet']),
    isAssigned: fate.end !== 'refused' && fate.end !== 'missed' && !isNobodys(fate) && below(5) === 0,
    isAskedAsleep: isCalledOffAsleep(fate, 'asked') || (fate.end === 'completed' && below(8) === 0),
    isGivenAsleep: false,
    fate,
    mishaps: [],
    clock: below(61) - 30,
    // Playwright keeps the field of each file that it has chosen, as long as the page lives. That would look like
    // growth.
    proof: mishaps === ofAnyPage ? 'photo' : 'signature',
    toll: kind !== 'food' && below(3) === 0 ? 50 + below(500) : 0,
    // The sender of a parcel cannot be rated.
    stars: kind === 'parcel' ? 0 : below(6),
  }
  const isGiven = job.isAskedAsleep && fate.end === 'completed' && below(3) > 0
  job.isUntold = isGiven && below(2) === 0
  job.isGivenAsleep = isGiven && !job.isUntold
  if (job.isUntold) job.isAssigned = true
  for (const at of momentsOf(fate)) {
    const what = pick(mishaps)
    if (below(10) < 3 && isPossible(what, at, job)) job.mishaps.push({ at, what })
  }
  const isProved = natures[kind] === 'parcel' || natures[kind] === 'load'
  if (isProved && job.proof === 'photo' && below(2)) {
    // Before the phone notices that its storage is lost, it keeps nothing that could come back after the camera.
    job.mishaps = job.mishaps.filter(({ what }) => what !== 'storage lost in a sleep')
    job.mishaps.push({ at: pick(['arrived', 'aboard']), what: pick(atCamera) })
  }
  if (kind === 'taxi' && below(3) === 0) job.mishaps.push({ at: 'aboard', what: 'another destination' })
  if (below(2)) job.diversion = pick(diversions)
  return fate.end === 'completed' && below(8) === 0 ? withDeadSpot(job, 'short') : job
}

/** Adds a dead spot at the end of the job, and removes what else could disturb that step. */
function withDeadSpot(job: PlannedJob, deadSpot: Required<PlannedJob>['deadSpot']): PlannedJob {
  const mishaps = job.mishaps.filter(({ at, what }) => at !== 'aboard' || !isIn(lostCalls, what))
  return { ...job, deadSpot, mishaps }
}

export const isLoad = ({ kind }: PlannedJob) => natures[kind] === 'load'

/** Orders and loads have lists, in which several can wait. */
export const hasList = (job: PlannedJob) => natures[job.kind] === 'order' || isLoad(job)

/** Whether the next job can come while this one runs, and wait for its end. A load makes way for all that has no list. */
const canFollow = (job: PlannedJob, next: PlannedJob) =>
  job.fate.end === 'completed' && (!isLoad(job) || hasList(next)) && !next.isAskedAsleep

/** Whether a ride, rental or parcel can come in between. Only orders and loads wait for one, since they have a list. */
const canInterrupt = (job: PlannedJob, ride: PlannedJob) =>
  hasList(job) && !hasList(ride) && !ride.isAskedAsleep && job.fate.end === 'completed'

/** An order makes way only until the driver has come to its vendor. */
const momentOfRide = ({ kind, clock }: PlannedJob): PlannedJob['rideAt'] =>
  kind === 'food' ? 'accepted' : (['accepted', 'aboard', 'arrived', 'aboard'] as const)[Math.abs(clock) % 4]

/**
 * A job that comes in between. The server only names the job beneath it, so nothing but this phone knows that this one
 * goes first, and another driver would make it forget that.
 */
const inBetween = (job: PlannedJob): PlannedJob => ({
  ...job,
  mishaps: job.mishaps.filter(({ what }) => what !== 'another driver'),
})

/** Whether the accept of this job can wait for its reply until the next request comes. */
const canHang = ({ isAssigned, isAskedAsleep, mishaps }: PlannedJob) =>
  !isAssigned && !isAskedAsleep && !mishaps.some(({ at }) => at === 'asked')

function momentOfNext(job: PlannedJob, next: PlannedJob): PlannedJob['nextAt'] {
  if (job.clock % 3 === 0) return 'aboard'
  if (hasList(job)) return job.kind === 'food' && next.kind === 'food' ? 'accepted' : 'arrived'
  return !hasList(next) && canHang(job) ? 'asked' : 'accepted'
}

/** Plans the next job. The phone refuses it by itself if the company allows no next trip. */
function behind(job: PlannedJob, next: PlannedJob, allowsNextTrip: boolean): Partial<PlannedJob> {
  const isRefusedByPhone = !allowsNextTrip && next.kind === 'taxi' && !next.isAssigned
  const isShared = hasList(job) && hasList(next) && next.fate.end === 'completed' && job.clock % 2 === 0
  const nextAt = momentOfNext(job, next)
  // What the company gives him goes first if the job that he has accepted before has no answer yet.
  const isFirst = nextAt === 'asked' && next.isAssigned
  const planned = isShared || isFirst ? inBetween(next) : next
  return {
    next: isRefusedByPhone ? { ...next, fate: { end: 'refused' }, mishaps: [], isRefusedByPhone } : planned,
    nextAt,
    isShared,
  }
}

/** Has some jobs come while an earlier one runs. */
function overlap(
  { below }: Randomness,
  jobs: PlannedJob[],
  allowsNextTrip: boolean,
  isReloaded = false,
): PlannedJob[] {
  const left = jobs.map(job => ({ ...job, isReloaded }))
  const result: PlannedJob[] = []
  for (let job = left.shift(); job; job = left.shift()) {
    const first = job
    const takeOne = (oneIn: number, fits: (job: PlannedJob, other: PlannedJob) => boolean) => {
      const at = left.findIndex(other => fits(first, other))
      return below(oneIn) === 0 && at >= 0 ? left.splice(at, 1)[0] : undefined
    }
    const next = takeOne(hasList(job) ? 2 : 3, canFollow)
    const ride = takeOne(4, canInterrupt)
    result.push({
      ...job,
      ...(ride && { ride: inBetween(ride), rideAt: momentOfRide(job) }),
      ...(next && behind(job, next, allowsNextTrip)),
    })
  }
  return result
}

const kindsFor = ({ shuffled }: Randomness, ofEach: number): Kind[] =>
  Array.from({ length: ofEach }, () => shuffled(kinds)).flat()

/** Two visits: in one the other driver does a job, in the other he only signs in and out. */
function visitsIn(randomness: Randomness): Task[] {
  const { pick, below } = randomness
  const job = jobIn(randomness, pick(kinds), { end: 'completed' }, ofOnePage)
  return [[{ job }], []].map(tasks => ({ visit: { tasks, isSessionEnded: below(2) === 0 } }))
}

/** Three bookings for the same hour, one of which the driver gives back. */
function hourIn(randomness: Randomness): Task {
  const { shuffled, below } = randomness
  const booked = (fate: Fate, kind: Kind): PlannedJob => ({
    ...jobIn(randomness, kind, fate, ofOnePage),
    mishaps: [],
    isBooked: true,
    isAssigned: false,
    isAskedAsleep: false,
    isGivenAsleep: false,
    isUntold: false,
    diversion: undefined,
  })
  const ends = ['completed', 'completed', 'refused'] as const
  const reminding = shuffled(['taxi', 'parcel', 'parcel'] as const)
  const [kind] = shuffled(kinds)
  return {
    hour: {
      bookings: ends.map((end, index) => booked({ end }, reminding[index] ?? 'parcel')),
      isGiven: below(2) === 0,
      isAsleep: below(2) === 0,
      isDeadSpot: below(2) === 0,
      request: jobIn(randomness, kind ?? 'taxi', { end: 'refused' }, ofOnePage),
    },
  }
}

/** Puts top-ups, a break and whatever else there is between the jobs. */
function withPauses(
  { below }: Randomness,
  jobs: PlannedJob[],
  payments: TopUp['by'][],
  others: Task[] = [],
): Task[] {
  const tasks: Task[] = jobs.map(job => ({ job }))
  const pauses: Task[] = [
    ...payments.map(by => ({ topUp: { amount: 100 + below(5000), by, isReplyLost: below(2) === 0 } })),
    { isBreakReplyLost: below(2) === 0 },
    ...others,
  ]
  for (const pause of pauses) tasks.splice(below(tasks.length + 1), 0, pause)
  return tasks
}

/**
 * Adds a toll. The message after it leaves an empty element in the page, which must be there before the first
 * measurement.
 */
const withToll = (job: PlannedJob): PlannedJob =>
  job.kind === 'food' ? job : { ...job, toll: job.toll || 100 }

/** Adds one of the bars to the end of each of the first jobs, whatever else is drawn. */
const withBar = (job: PlannedJob, index: number): PlannedJob => {
  const what = bars[index]
  return what ? { ...job, mishaps: [...job.mishaps, { at: 'ended', what }] } : job
}

/** Has the driver end one of the jobs in a garage, where he has no network for a minute. */
function withGarage(jobs: PlannedJob[]): PlannedJob[] {
  const found = jobs.find(({ fate }) => fate.end === 'completed')
  return jobs.map(job => (job === found ? withDeadSpot(job, 'a minute') : job))
}

/** Plans eight jobs of each service. */
export function planDay(seed: number) {
  const randomness = randomnessOf(seed)
  const allowsNextTrip = randomness.below(2) === 0
  const jobs = (ofEach: number, fateOf: () => Fate, mishaps: readonly Mishap[]) =>
    kindsFor(randomness, ofEach).map(kind => jobIn(randomness, kind, fateOf(), mishaps))
  const anyFate = () => fateIn(randomness)
  return {
    allowsNextTrip,
    /** The tasks in which the page often ends. */
    restless: withPauses(
      randomness,
      overlap(randomness, jobs(2, anyFate, ofAnyPage), allowsNextTrip, true),
      [],
      [...visitsIn(randomness), hourIn(randomness)],
    ),
    /** From here on one page has to last. These tasks open every screen of a day once, before the first measurement. */
    first: withPauses(
      randomness,
      jobs(1, () => ({ end: 'completed' }), ofOnePage)
        .map(withToll)
        .map(withBar),
      ['card', 'cash'],
    ),
    steady: withPauses(
      randomness,
      overlap(randomness, withGarage(jobs(5, anyFate, ofOnePage)), allowsNextTrip),
      ['card', 'cash'],
      [hourIn(randomness)],
    ),
  }
}
