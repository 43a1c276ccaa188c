import { AppState } from 'react-native'
import type { Id } from '#/base/ids'
import { within } from '#/base/within'
import { NO_DATA_FOUND } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { presentWait } from '#/core/navigation/asker'
import { type JobName, keyOf } from '#/core/store/jobNames'
import { note, noteAtOnce, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { EnteredToll, SentTolls } from '#/core/store/TripSlice'
import { isHis } from '#/live/inHand/heldJobs'
import { amountOf, tollCallsOf } from '#/net/clients/tollCalls'
import { answerOf, isRefusal, NoAnswer } from '#/net/request/answerOf'
import { REQUEST_TIMEOUT } from '#/net/request/apiCall'
import { noteChange } from '#/net/request/lateCalls'
import { LONGEST_DELAY } from '#/net/request/openCalls'
import { onExit } from '#/platform/application'
import { phoneTime, steadyTime } from '#/platform/phoneClock'
import { pause, whenReachable } from '#/platform/reachability'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'

// A toll has no id, so the phone counts how many tolls of each amount the server has booked. A toll that was sent but got
// no answer is in doubt. If the server's list has one more of its amount than the phone has counted, that is this toll.
// If the list does not have it, the phone sends it again, once the server cannot book the first one any more. Until then
// no other toll of that amount is sent, because the two could not be told apart.

/** Milliseconds for one look at the server's list at most, and between two looks. */
const LONGEST_LOOK = 10_000
const BETWEEN_LOOKS = 2000

type KnownJob = JobName & { id: Id }

const keyOfAmount = (amount: unknown): string => Number(amount).toFixed(2)

const sentOf = (job: JobName, key: string): SentTolls => notesOf(job).sentTolls?.[key] ?? { booked: 0 }

function keepSent(job: JobName, key: string, sent: SentTolls, keep = note): void {
  keep(job, { sentTolls: { ...notesOf(job).sentTolls, [key]: sent } })
  // The customer may owe more than the server has said before.
  noteChange()
}

const countInDoubt = ({ isInDoubt, waiting = [] }: SentTolls): number => (isInDoubt ? 1 + waiting.length : 0)

const sumOf = (job: JobName, count: (sent: SentTolls) => number): number =>
  Object.entries(notesOf(job).sentTolls ?? {}).reduce(
    (sum, [amount, sent]) => sum + Number(amount) * (sent ? count(sent) : 0),
    0,
  )

/** The sum of the tolls of a running job that are in doubt. */
export const tollsInDoubt = (job: JobName): number => sumOf(job, countInDoubt)

/** The sum of all tolls of a running job, as far as this phone knows. Those in doubt count, because they will be booked. */
export const sumOfTolls = (job: JobName): number => sumOf(job, sent => sent.booked + countInDoubt(sent))

/**
 * Whether this phone knows the tolls of a job with the customer or his goods on board. If it has not seen the driver
 * arrive at the pickup, he may have entered some on another phone.
 */
export function knowsTolls(job: JobName): boolean {
  const hasTolls = store.getState().session.company_config?.trip_config.tolls_enabled === 'Y'
  const { arrivedTimeStamp, sentTolls } = notesOf(job)
  return !hasTolls || !!arrivedTimeStamp || !!sentTolls
}

/**
 * The tolls whose calls are not over, with the `steadyTime` after which the server cannot book them any more. It is needed
 * because a call that ends the session gets no answer.
 */
const open = new Map<EnteredToll, number>()

/**
 * Whether there is a toll in doubt that the server cannot book any more, unless its list has it. If it was sent again before
 * that, it might count twice.
 */
function isOverdue(job: JobName, key: string): boolean {
  const now = phoneTime()
  const { isInDoubt, toll, time = 0 } = sentOf(job, key)
  const age = now - time
  const isOpen = !!toll && steadyTime() < (open.get(toll) ?? 0)
  const mayBeBooked = isOpen || (age >= 0 && age < LONGEST_DELAY)
  return !!isInDoubt && !mayBeBooked
}

/** The toll in doubt is settled: the server has so many of its amount now. If another one waits, its turn has come. */
function settle(job: JobName, key: string, booked: number): void {
  const { waiting = [], booked: before } = sentOf(job, key)
  const [toll, ...others] = waiting
  const isUnseen = booked > before
  keepSent(job, key, toll ? { booked, isInDoubt: true, toll, waiting: others } : { booked, isUnseen })
  if (isUnseen) showToast(Strings.tollAdded)
  if (toll) settleTolls(job)
}

/** Sends the toll in doubt. Resolves when the call is over: to its failure, unless the server has answered. */
async function send(job: KnownJob, key: string): Promise<unknown> {
  const { toll, ...sent } = sentOf(job, key)
  // An older version has not kept what it had sent.
  if (!toll) return settle(job, key, sent.booked)
  open.set(toll, steadyTime() + REQUEST_TIMEOUT + LONGEST_DELAY)
  keepSent(job, key, { ...sent, toll, time: phoneTime() }, noteAtOnce)
  const add = answerOf((...callbacks) => tollCallsOf(job.type).add(job.id, toll, ...callbacks))
  const failure = await add.then(
    () => undefined,
    reason => reason,
  )
  open.delete(toll)
  // The answer may come late: after the server's list has told the same, or when the job is over.
  if (sentOf(job, key).toll !== toll) return undefined
  if (failure === undefined) return settle(job, key, sent.booked + 1)
  if (isRefusal(failure)) {
    showErrorToast(failure)
    return settle(job, key, sent.booked)
  }
  // Without a connection nothing was sent.
  keepSent(job, key, { ...sentOf(job, key), time: failure instanceof NoAnswer ? phoneTime() : undefined })
  return failure
}

/** The amounts of all tolls that the server has. Nothing if it does not say so. */
const askServer = ({ type, id }: KnownJob) =>
  new Promise<string[] | undefined>(resolve =>
    tollCallsOf(type).read(
      id,
      tolls => resolve(tolls.map(toll => keyOfAmount(amountOf(toll)))),
      (_message, errorCode) => resolve(errorCode === NO_DATA_FOUND ? [] : undefined),
    ),
  )

/** Takes over what the server's list says. Resolves to whether it has said anything. */
async function look(job: KnownJob): Promise<boolean> {
  const amounts = await within(LONGEST_LOOK, askServer(job))
  if (!amounts || !isHis(job)) return false
  note(job, { sentTolls: notesOf(job).sentTolls ?? {} })
  for (const key of new Set(amounts)) {
    const sent = sentOf(job, key)
    const booked = amounts.filter(each => each === key).length
    if (booked <= sent.booked) continue
    if (sent.isInDoubt) settle(job, key, booked)
    else keepSent(job, key, { ...sent, booked })
  }
  return true
}

async function compare(job: KnownJob): Promise<void> {
  do {
    // Only a list that is read after the last moment for a toll can prove that it is lost.
    const overdue = Object.keys(notesOf(job).sentTolls ?? {}).filter(key => isOverdue(job, key))
    if (!(await look(job))) return
    for (const key of overdue)
      if (isOverdue(job, key) && (await within(REQUEST_TIMEOUT, send(job, key)))) return
    if (tollsInDoubt(job) > 0) await pause(BETWEEN_LOOKS)
  } while (tollsInDoubt(job) > 0)
}

/** The comparisons that run now, by `keyOf`. Two at once might send the same toll twice. */
const comparisons = new Map<string, Promise<void>>()

/** What ends the pauses after which jobs are compared again, by `keyOf`. */
const pauses = new Map<string, () => void>()
onExit(() => {
  for (const end of pauses.values()) end()
})

function settleLater(job: JobName): void {
  if (tollsInDoubt(job) === 0) return
  pauses.get(keyOf(job))?.()
  pauses.set(
    keyOf(job),
    whenReachable(() => tollsInDoubt(job) > 0 && settleTolls(job)),
  )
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
      settleLater(job)
    })
  comparisons.set(key, running)
  return running
}

/** The driver has read that the last toll of this amount was booked. */
function noteSeen(job: JobName, key: string): void {
  const { isUnseen, ...sent } = sentOf(job, key)
  if (isUnseen) keepSent(job, key, sent)
}

async function enter(job: KnownJob, toll: EnteredToll): Promise<void> {
  const key = keyOfAmount(toll.amount)
  const { waiting = [], ...sent } = sentOf(job, key)
  if (sent.isInDoubt) return keepSent(job, key, { ...sent, waiting: [...waiting, toll] }, noteAtOnce)
  keepSent(job, key, { booked: sent.booked, isInDoubt: true, toll })
  const endWait = ProgressDialog.show()
  const wait = presentWait()
  const isOver = new Promise(resolve => wait.onOver.add(() => resolve(undefined)))
  const failure = await Promise.race([send(job, key), isOver])
  const isInDoubt = () => sentOf(job, key).toll === toll
  // Without a connection nobody can be asked.
  if (isInDoubt() && failure !== '') await look(job)
  endWait()
  if (isInDoubt()) settleLater(job)
  if (wait.isOver || AppState.currentState !== 'active') return
  if (isInDoubt() && failure instanceof NoAnswer) showErrorToast(failure.message)
  noteSeen(job, key)
}

/** Reports a toll of the job in hand, and makes sure that it is booked once. */
export async function addToll(job: { type: Service; id: Id; driverId: Id }, amount: string): Promise<void> {
  const { region } = store.getState().session.current_location ?? {}
  if (!(Number(amount) > 0)) return
  if (!region) return showErrorToast(Strings.msgNoLocationFound)
  const { latitude, longitude } = region
  const toll = { driver_id: job.driverId, amount, latitude, longitude }
  const key = keyOfAmount(amount)
  const { isInDoubt, isUnseen } = sentOf(job, key)
  if (!isInDoubt && !isUnseen) return enter(job, toll)
  if (isInDoubt) settleTolls(job)
  // Does he enter an earlier toll again, or has he paid a second one? Only he knows.
  confirm({
    title: Strings.AddTollTitle,
    message: Strings.formatString(
      isInDoubt ? Strings.toll_being_added : Strings.toll_added_before,
      formatAmount(amount),
    ),
    onYes: () => enter(job, toll),
    onNo: () => noteSeen(job, key),
  })
}
