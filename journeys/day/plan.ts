import { drive, nearestSpot, stretches } from '../../backend/town/directions'
import { findPlace } from '../../backend/town/places'
import { type Place, placeAt, town } from '../../backend/town/town'
import { type Randomness, randomnessOf } from './randomness'

export const kinds = ['taxi', 'rental', 'parcel', 'cargo', 'food'] as const
export type Kind = (typeof kinds)[number]

/** How far a job has come. After each of them the driver has a step to take. */
export const moments = ['asked', 'accepted', 'arrived', 'aboard', 'ended'] as const
export type Moment = (typeof moments)[number]

/** These bar him from more work, but not from what he has in hand. */
const accountBars = ['over his limit', 'plan ended'] as const
const ofOnePage = [
  'link cut',
  'request again',
  'rubbish',
  'reply lost',
  'dead spot',
  'given to him',
  'asleep',
  'clock set',
  ...accountBars,
] as const
const newPage = ['reload', 'closed', 'no active trip', 'closed, and the clock set'] as const
/** The server ends his session. He signs in again, at times after another driver has looked in. */
const newSession = ['session ended', 'another driver'] as const
const ofAnyPage = [...ofOnePage, ...newPage, ...newPage, ...newSession]

/** The area takes minutes until it acts, so it is not drawn like the others. */
const bars = ['outside the area', ...accountBars] as const

/** What befalls the driver before a step, or the reply to that step. */
export type Mishap =
  (typeof ofAnyPage)[number] | (typeof bars)[number] | 'page lost at the camera' | 'another destination'

/** What the driver has before him as a request rings. */
const diversions = ['the side menu', 'a question', 'his wallet', 'his bookings'] as const
export type Diversion = (typeof diversions)[number]

const cancellers = ['the rider', 'an administrator'] as const

/** Whoever asks for a driver and finds none tells nobody. */
export const NOBODY = 'nobody, as no driver was found'

/** How he learns that his job is called off. */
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
  /** The company has said yes for the driver. */
  isAssigned: boolean
  fate: Fate
  mishaps: { at: Moment; what: Mishap }[]
  /** Minutes by which the phone's clock is ahead once somebody has set it. */
  clock: number
  /** How each handover of a delivery is proved. */
  proof: 'photo' | 'signature'
  /** In hundredths; 0 for none. */
  toll: number
  /** What the driver gives his customer; 0 for nothing. */
  stars: number
  diversion?: Diversion
  /** It is asked of him while his phone sleeps. */
  isAskedAsleep: boolean
  /** His dispatcher has given it to him by the time he wakes, and he looks at his phone only once his time is up. */
  isGivenAsleep: boolean
  /** Nobody has told him that it is his. */
  isUntold?: boolean
  /** He has taken it for later. */
  isBooked?: true
  /** He ends it where nobody hears him, drives on, and ends it again. For a minute he loses his live link, too. */
  deadSpot?: 'short' | 'a minute'
  /** Asked of him before he has ended this one. */
  next?: PlannedJob
  /** How far he is by then. "asked" is while his accept hangs. */
  nextAt?: 'asked' | 'accepted' | 'aboard'
  /** His company lets him take no next trip, so that his phone refuses this one by itself. */
  isRefusedByPhone?: boolean
  /** Asked of him on his way to an order or a load, which wait until it is over. */
  ride?: PlannedJob
}

export type TopUp = {
  /** In hundredths. */
  amount: number
  by: 'card' | 'cash'
  isReplyLost: boolean
}

/** Another driver has the phone. Without tasks he only looks in. */
export type Visit = { tasks: Task[]; isSessionEnded: boolean }

/**
 * Jobs for the same hour, which he has taken, or his dispatcher has given to him while his phone slept. He is reminded of
 * all at once, while it sleeps or a request rings. Where it is a dead spot, nobody hears the first time that he says yes.
 */
export type Hour = {
  bookings: PlannedJob[]
  isGiven: boolean
  isAsleep: boolean
  isDeadSpot: boolean
  request: PlannedJob
}

/** In a break he is offline. */
export type Task =
  { job: PlannedJob } | { hour: Hour } | { topUp: TopUp } | { isBreakReplyLost: boolean } | { visit: Visit }

const placeOf = (name: string): Place => findPlace(name) ?? town

/** Where a car can stop for the place. */
export const kerbAt = (name: string): Place => placeAt(nearestSpot(placeOf(name)).point)

/** Metres that a car drives from one place to the other. */
export const metresOf = ({ from, to }: Road): number => drive(placeOf(from), placeOf(to)).distance

/** Metres, for a few seconds at the wheel. */
const LONGEST = 140

/** A road within one block has no corner, which a phone that looks every few seconds would cut. */
const blocks = stretches.filter(({ street, ends: [from, to] }) => {
  const metres = Math.hypot(to.point[0] - from.point[0], to.point[1] - from.point[1])
  return street.name.endsWith('Street') && metres > LONGEST
})

function roadIn({ pick, below }: Randomness): Road {
  const { street, block } = pick(blocks)
  const ends = [5 + below(10), 50 + below(35)].map(house => `${100 * block + house} ${street.name}`)
  const [from = '', to = ''] = below(2) ? ends : ends.toReversed()
  return { from, to }
}

/** Vendors have fixed places, so an order is brought to a house near one. */
const orderRoads: Road[] = [
  { from: 'The Copper Pot', to: '701 Grand Street' },
  { from: 'Corner Bakery', to: '501 Saffron Street' },
  { from: 'Noodle Garden', to: '401 Eastquay Street' },
]

/** Whether one press tells him of a cancellation that he has not heard of. Else he learns of it with his next link. */
export const asksAtOnce = (kind: Kind, at: Moment) =>
  at === 'asked' ||
  (at === 'accepted' && kind !== 'food') ||
  (at === 'arrived' && (kind === 'taxi' || kind === 'rental'))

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

const lostCalls = ['reply lost', 'dead spot'] as const

function isPossible(
  what: Mishap,
  at: Moment,
  { fate, isAssigned, isAskedAsleep, stars }: PlannedJob,
): boolean {
  if (what === 'given to him') return at === 'asked' && !isAssigned && fate.end === 'completed'
  // A job that nobody names does not open by itself, nor does the phone keep the end of one.
  if (what === 'no active trip') return at !== 'asked' && at !== 'ended'
  if (what === 'asleep') return at !== 'ended' && fate.end !== 'missed'
  // One mishap at a time is enough for a request.
  if (at === 'asked' && isAskedAsleep) return what === 'reply lost' || what === 'dead spot'
  // What is asked of him has to reach him.
  if (what === 'link cut') return fate.end !== 'missed'
  if (isIn(accountBars, what)) return at !== 'asked'
  // He only takes note of a job that is his already, and may leave his customer without a word.
  if (isIn(lostCalls, what)) return !(at === 'asked' && isAssigned) && !(at === 'ended' && !stars)
  // The phone forgets a request with its driver, an end screen with his session, and his road with the next driver.
  if (isIn(newSession, what)) return at === 'accepted' || at === 'arrived'
  // A new page cannot tell at once whether a request has waited for long or the clock was set.
  if (what === 'closed, and the clock set') return at !== 'asked'
  // A new page may open only once his time is up, and then it refuses at once.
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
    // The tool that works the browser keeps the field of each file that it has chosen, as long as the page lives.
    proof: mishaps === ofAnyPage ? 'photo' : 'signature',
    toll: kind !== 'food' && below(3) === 0 ? 50 + below(500) : 0,
    // Nobody rates the sender of a parcel.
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
  const isProved = kind === 'parcel' || kind === 'cargo'
  if (isProved && job.proof === 'photo' && below(2))
    job.mishaps.push({ at: pick(['arrived', 'aboard']), what: 'page lost at the camera' })
  if (kind === 'taxi' && below(3) === 0) job.mishaps.push({ at: 'aboard', what: 'another destination' })
  if (below(2)) job.diversion = pick(diversions)
  return fate.end === 'completed' && below(8) === 0 ? withDeadSpot(job, 'short') : job
}

/** Two mishaps with one step would only hide each other. */
function withDeadSpot(job: PlannedJob, deadSpot: Required<PlannedJob>['deadSpot']): PlannedJob {
  const mishaps = job.mishaps.filter(({ at, what }) => at !== 'aboard' || !isIn(lostCalls, what))
  return { ...job, deadSpot, mishaps }
}

const hasList = ({ kind }: PlannedJob) => kind === 'food' || kind === 'cargo'

/** A courier carries several orders, a van several loads. Of the jobs without a list one waits behind another. */
const canFollow = (job: PlannedJob, next: PlannedJob) =>
  job.fate.end === 'completed' &&
  (hasList(job) ? next.kind === job.kind : !hasList(next)) &&
  !next.isAskedAsleep

/** What he has in his list waits for a ride, wherever he was on his way. */
const canInterrupt = (job: PlannedJob, ride: PlannedJob) =>
  hasList(job) && !hasList(ride) && !ride.isAskedAsleep && job.fate.end === 'completed'

/** Whether his accept of the first hangs long enough for the next one to be asked of him. */
const canHang = ({ isAssigned, isAskedAsleep, mishaps }: PlannedJob) =>
  !isAssigned && !isAskedAsleep && !mishaps.some(({ at }) => at === 'asked')

function momentOfNext(job: PlannedJob): PlannedJob['nextAt'] {
  if (job.clock % 3 === 0) return 'aboard'
  if (job.kind === 'food') return 'accepted'
  return !hasList(job) && canHang(job) ? 'asked' : 'aboard'
}

/** How the next job comes to a driver whose company may let him take no next trip. */
function behind(job: PlannedJob, next: PlannedJob, allowsNextTrip: boolean): Partial<PlannedJob> {
  const isRefusedByPhone = !allowsNextTrip && !hasList(job) && next.kind === 'taxi' && !next.isAssigned
  return {
    next: isRefusedByPhone ? { ...next, fate: { end: 'refused' }, mishaps: [], isRefusedByPhone } : next,
    nextAt: momentOfNext(job),
  }
}

/** Moves some jobs into the time of an earlier one. */
function overlap({ below }: Randomness, jobs: PlannedJob[], allowsNextTrip: boolean): PlannedJob[] {
  const left = [...jobs]
  const result: PlannedJob[] = []
  for (let job = left.shift(); job; job = left.shift()) {
    const first = job
    const takeOne = (oneIn: number, fits: (job: PlannedJob, other: PlannedJob) => boolean) => {
      const at = left.findIndex(other => fits(first, other))
      return below(oneIn) === 0 && at >= 0 ? left.splice(at, 1)[0] : undefined
    }
    const next = takeOne(hasList(job) ? 2 : 3, canFollow)
    const ride = takeOne(4, canInterrupt)
    result.push({ ...job, ride, ...(next && behind(job, next, allowsNextTrip)) })
  }
  return result
}

const kindsFor = ({ shuffled }: Randomness, jobs: number): Kind[] =>
  Array.from({ length: jobs / kinds.length }, () => shuffled(kinds)).flat()

/** One visitor works, the other looks in. */
function visitsIn(randomness: Randomness): Task[] {
  const { pick, below } = randomness
  const job = jobIn(randomness, pick(kinds), { end: 'completed' }, ofOnePage)
  return [[{ job }], []].map(tasks => ({ visit: { tasks, isSessionEnded: below(2) === 0 } }))
}

/** One of them he gives back. */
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

/** The place of the short message that follows a toll stays in the page, though empty. */
const withToll = (job: PlannedJob): PlannedJob =>
  job.kind === 'food' ? job : { ...job, toll: job.toll || 100 }

/** Each bar stands at the end of one job, whatever else is drawn. */
const withBar = (job: PlannedJob, index: number): PlannedJob => {
  const what = bars[index]
  return what ? { ...job, mishaps: [...job.mishaps, { at: 'ended', what }] } : job
}

/** One of them he ends in a place where he has no network for a minute. */
function withGarage(jobs: PlannedJob[]): PlannedJob[] {
  const found = jobs.find(({ fate }) => fate.end === 'completed')
  return jobs.map(job => (job === found ? withDeadSpot(job, 'a minute') : job))
}

/** Forty jobs, eight of each service. */
export function planDay(seed: number) {
  const randomness = randomnessOf(seed)
  const allowsNextTrip = randomness.below(2) === 0
  const jobs = (count: number, fateOf: () => Fate, mishaps: readonly Mishap[]) =>
    kindsFor(randomness, count).map(kind => jobIn(randomness, kind, fateOf(), mishaps))
  const anyFate = () => fateIn(randomness)
  return {
    allowsNextTrip,
    /** Among these the page often ends. */
    restless: withPauses(
      randomness,
      overlap(randomness, jobs(10, anyFate, ofAnyPage), allowsNextTrip),
      [],
      [...visitsIn(randomness), hourIn(randomness)],
    ),
    /** One page lives through these and all that follow. They show it every screen that a day needs. */
    first: withPauses(
      randomness,
      jobs(5, () => ({ end: 'completed' }), ofOnePage)
        .map(withToll)
        .map(withBar),
      ['card', 'cash'],
    ),
    steady: withPauses(
      randomness,
      overlap(randomness, withGarage(jobs(25, anyFate, ofOnePage)), allowsNextTrip),
      ['card', 'cash'],
      [hourIn(randomness)],
    ),
  }
}
