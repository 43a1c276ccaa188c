import type { Id } from '#/base/ids'
import { within } from '#/base/within'
import { NO_DATA_FOUND } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { type JobName, keyOf } from '#/core/store/jobNames'
import { isHandedOver, note, noteAtOnce, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { SentTolls } from '#/core/store/TripSlice'
import { isHis } from '#/live/inHand/heldJobs'
import { amountOf, type TollRow, tollCallsOf } from '#/net/clients/tollCalls'
import { REQUEST_TIMEOUT } from '#/net/request/apiCall'
import { LONGEST_DELAY } from '#/net/request/openCalls'
import { phoneTime, steadyTime } from '#/platform/phoneClock'
import { pause, whenReachable } from '#/platform/reachability'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { keepAsker, presentWait } from '#/ui/dialogs/createLayer'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'

// A toll has no id, so the phone counts how many tolls of each amount the server has booked. A toll that was sent but got
// no answer is in doubt. If the server's list has one more of its amount than the phone has counted, that is this toll.
// If the list does not have it, the phone sends it again, once the first call can no longer arrive.

/** Milliseconds that a server gets to book a toll once the driver has ended the job, and cannot wait for a slow one. */
const LAST_DELAY = 5000
/** Milliseconds for one look at the server's list at most, and between two looks. */
const LONGEST_LOOK = 10_000
const BETWEEN_LOOKS = 2000

type KnownJob = JobName & { id: Id }
type Toll = NonNullable<SentTolls['toll']>

const keyOfAmount = (amount: unknown): string => Number(amount).toFixed(2)

const sentOf = (job: JobName, key: string): SentTolls => notesOf(job).sentTolls?.[key] ?? { booked: 0 }

function keepSent(job: JobName, key: string, sent: SentTolls, keep = note): void {
  keep(job, { sentTolls: { ...notesOf(job).sentTolls, [key]: sent } })
}

const sumOf = (job: JobName, count: (sent: SentTolls) => number): number =>
  Object.entries(notesOf(job).sentTolls ?? {}).reduce(
    (sum, [amount, sent]) => sum + Number(amount) * (sent ? count(sent) : 0),
    0,
  )

/** The sum of the tolls of a running job that are in doubt. */
export const tollsInDoubt = (job: JobName): number => sumOf(job, ({ isInDoubt }) => (isInDoubt ? 1 : 0))

/** The sum of all tolls of a running job, as far as this phone knows. Those in doubt count, because they will be booked. */
export const sumOfTolls = (job: JobName): number =>
  sumOf(job, ({ booked, isInDoubt }) => booked + (isInDoubt ? 1 : 0))

/**
 * Whether this phone knows the tolls of a job with the customer or his goods on board. If it has not seen the driver
 * arrive at the pickup, he may have entered some on another phone.
 */
export function knowsTolls(job: JobName): boolean {
  const hasTolls = store.getState().session.company_config?.trip_config.tolls_enabled === 'Y'
  const { arrivedTimeStamp, sentTolls } = notesOf(job)
  return !hasTolls || !!arrivedTimeStamp || !!sentTolls
}

function countByAmount(tolls: TollRow[]): Map<string, number> {
  const counts = new Map<string, number>()
  for (const toll of tolls) {
    const key = keyOfAmount(amountOf(toll))
    counts.set(key, (counts.get(key) ?? 0) + 1)
  }
  return counts
}

const nameOf = (job: JobName, key: string): string => [keyOf(job), key].join()

/** The calls of this page that may still reach the server, by `nameOf`, with the `steadyTime` at which each ends. */
const open = new Map<string, number>()

/** Whether the server may still book a toll that its list does not have. If it was sent again now, it might count twice. */
function mayBeBooked(job: JobName, key: string): boolean {
  if (steadyTime() < (open.get(nameOf(job, key)) ?? 0)) return true
  const age = phoneTime() - (sentOf(job, key).time ?? 0)
  return age >= 0 && age < (isHandedOver(job) ? LAST_DELAY : LONGEST_DELAY)
}

/** Sends a toll. If there is no answer, the toll stays in doubt, and this resolves to the reason. */
const send = (job: KnownJob, toll: Toll, isByPhone: boolean) =>
  new Promise<string | undefined>(resolve => {
    const key = keyOfAmount(toll.amount)
    const name = nameOf(job, key)
    const { booked } = sentOf(job, key)
    /** The answer may come late: after the server's list has told the same, or when the job is over. */
    function settle(sent: SentTolls, tell?: () => void): void {
      if (sentOf(job, key).toll !== toll) return
      keepSent(job, key, sent)
      tell?.()
    }
    keepSent(job, key, { booked, isInDoubt: true, toll, time: phoneTime() }, noteAtOnce)
    open.set(name, steadyTime() + REQUEST_TIMEOUT)
    tollCallsOf(job.type).add(
      job.id,
      toll,
      () => {
        open.delete(name)
        settle({ booked: booked + 1, isUnseen: isByPhone }, () => showToast(Strings.tollAdded))
        resolve(undefined)
      },
      (message, errorCode) => {
        // If the driver has only waited too long, the call goes on.
        if (!presentWait().isOver) open.delete(name)
        if (errorCode !== undefined) settle({ booked }, () => showErrorToast(message))
        // Without a network nothing was sent, and there is no message.
        else if (!message) settle({ booked, isInDoubt: true, toll })
        resolve(errorCode === undefined ? message : undefined)
      },
      !isByPhone,
    )
  })

/** How many tolls of each amount the server has. Nothing if it does not say so. */
const askServer = ({ type, id }: KnownJob, isByPhone: boolean) =>
  new Promise<Map<string, number> | undefined>(resolve => {
    tollCallsOf(type).read(
      id,
      tolls => resolve(countByAmount(tolls)),
      (message, errorCode) => {
        if (errorCode === NO_DATA_FOUND) return resolve(new Map())
        if (!isByPhone) showErrorToast(message)
        resolve(undefined)
      },
      !isByPhone,
    )
  })

function learn(job: JobName, counts: Map<string, number>, isByPhone: boolean): void {
  if (!isHis(job)) return
  note(job, { sentTolls: notesOf(job).sentTolls ?? {} })
  for (const [key, booked] of counts) {
    const { booked: known, isInDoubt, isUnseen } = sentOf(job, key)
    if (booked <= known) continue
    keepSent(job, key, { booked, isUnseen: isInDoubt ? isByPhone : isUnseen })
    if (isInDoubt) showToast(Strings.tollAdded)
  }
}

/** What the phone is sending again by itself, by `nameOf`. */
const repeats = new Map<string, Promise<unknown>>()

async function sendAgain(job: KnownJob, toll: Toll): Promise<void> {
  const name = nameOf(job, keyOfAmount(toll.amount))
  const repeat = within(REQUEST_TIMEOUT, send(job, toll, true))
  repeats.set(name, repeat)
  await repeat
  repeats.delete(name)
}

async function compare(job: KnownJob): Promise<void> {
  for (;;) {
    const counts = await within(LONGEST_LOOK, askServer(job, true))
    if (!counts) return
    learn(job, counts, true)
    const missing = Object.values(notesOf(job).sentTolls ?? {}).flatMap(sent =>
      sent?.isInDoubt && sent.toll ? [sent.toll] : [],
    )
    const lost = missing.filter(({ amount }) => !mayBeBooked(job, keyOfAmount(amount)))
    for (const toll of lost) await sendAgain(job, toll)
    if (lost.length === missing.length) return
    await pause(BETWEEN_LOOKS)
  }
}

/** The comparisons that run now, by `keyOf`. Two at once might send the same toll twice. */
const comparisons = new Map<string, Promise<void>>()
let stopWaiting = () => {}

function settleLater(job: JobName): void {
  stopWaiting()
  stopWaiting = whenReachable(() => tollsInDoubt(job) > 0 && settleTolls(job))
}

/**
 * Compares the phone's notes on the tolls of a running job with the server's list, and sends again what was lost. Resolves
 * when that is done, or cannot be done now. As long as a toll is in doubt, the phone tries again by itself.
 */
export function settleTolls(job: JobName): Promise<void> {
  const { type, id } = job
  if (id === undefined) return Promise.resolve()
  const key = keyOf(job)
  const running =
    comparisons.get(key) ??
    compare({ type, id }).finally(() => {
      comparisons.delete(key)
      if (tollsInDoubt(job) > 0) settleLater(job)
    })
  comparisons.set(key, running)
  return running
}

/** Reports a toll of the job in hand, and makes sure that it is booked once. */
export async function addToll(job: { type: Service; id: Id; driverId: Id }, amount: string): Promise<void> {
  const { region } = store.getState().session.current_location ?? {}
  if (!(Number(amount) > 0)) return
  if (!region) return showErrorToast(Strings.msgNoLocationFound)
  const key = keyOfAmount(amount)
  const { booked, isInDoubt, isUnseen, toll } = sentOf(job, key)
  const counts = isInDoubt ? await keepAsker(askServer(job, false)) : new Map<string, number>()
  // If the list cannot be read, the doubt stays.
  if (!counts) return
  const isFound = isInDoubt && (counts.get(key) ?? 0) > booked
  if (isFound || isUnseen) {
    // An earlier toll was booked late. Has the driver now entered it again, or paid a second one? Only he knows.
    keepSent(job, key, { booked: isFound ? booked + 1 : booked })
    confirm({
      title: Strings.AddTollTitle,
      message: Strings.formatString(Strings.toll_added_before, formatAmount(amount)),
      onYes: () => addToll(job, amount),
    })
    return
  }
  // Meanwhile the phone may have sent it again by itself.
  const repeat = repeats.get(nameOf(job, key))
  if (repeat || sentOf(job, key).toll !== toll) {
    await keepAsker(Promise.resolve(repeat))
    return addToll(job, amount)
  }
  const { latitude, longitude } = region
  // A toll in doubt is sent as it was: if its first call is still open, it is the same call.
  const sent = (isInDoubt && toll) || { driver_id: job.driverId, amount, latitude, longitude }
  const lost = await keepAsker(send(job, sent, false))
  if (lost === undefined) return
  settleLater(job)
  if (!lost) return
  // A request that has run out of time may still reach the server.
  const list = await keepAsker(askServer(job, false))
  if (list) learn(job, list, false)
  if (list && sentOf(job, key).isInDoubt) showErrorToast(lost)
}
