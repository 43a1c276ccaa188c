import { within } from '#/base/within'
import { TRIP_TYPE_NORMAL, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { isSameJob, keyOf } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { BookingAnswer, CurrentTrip } from '#/core/store/TripSlice'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { tripApi } from '#/net/clients/tripApi'
import { onExit } from '#/platform/application'
import { serverTime } from '#/platform/phoneClock'
import { fetchReachability, pauseBefore, tryLater } from '#/platform/reachability'
import { bookedTime } from '#/rules/startOfBooking'
import { showFailureToast } from '#/ui/dialogs/toasts'
import { followUp } from './followUp'
import { isHeld } from './heldJobs'
import { forgetAnswer, isAnswerUnheard, keepAnswer, unheardAnswers } from './keptRequests'
import { isGone, noteHis, noteKnownLoss } from './lastWord'
import { listedJobs, NEVER } from './listedJobs'
import { giveBack } from './parting'

// What the driver answers to the reminder of a booking counts from his press on, whoever has heard it. The phone keeps it,
// and says it again and again until the server has answered, he signs out, or nobody can be waiting for it any more.

/** Milliseconds after the time of a booking, or after an answer that comes later, for which the server may wait for it. */
const LONGEST_WAIT = 1_800_000
/** Of one call, whose answer may never be told, as when the session ends meanwhile. */
const LONGEST_CALL = 15_000
/** So many tries come soon after each other, as after a dead spot. */
const QUICK_TRIES = 5

/** Of the services that ask for an answer. */
const clients: { [type: number]: Pick<typeof tripApi, 'acceptScheduleApi' | 'rejectScheduleApi'> } = {
  [TRIP_TYPE_NORMAL]: tripApi,
  [TRIP_TYPE_PARCEL_DELIVERY]: ParcelTripApi,
}

/** Says it once. Resolves with whether the server has heard it; what follows for the booking, the phone knows then. */
const say = (answer: BookingAnswer): Promise<boolean> =>
  new Promise(resolve => {
    const client = clients[Number(answer.type)]
    const { user } = store.getState().session
    if (!client || answer.id === undefined || !user?.id) return resolve(true)
    const call = { _path: answer.id, driver_id: user.id }
    if (answer.isComing) client.acceptScheduleApi(call, onYes, onYesFailed)
    else giveBack(answer, (...ends) => client.rejectScheduleApi(call, ...ends), onNoEnded)

    function onYes(): void {
      // Called off meanwhile, it stays so.
      if (!isGone(answer)) noteHis(answer)
      resolve(true)
    }
    /** A refusal may mean that the server has heard him before. Where nobody can tell, the phone has no newer word. */
    async function onYesFailed(_message: string, errorCode?: number): Promise<void> {
      resolve(errorCode !== undefined && (await followUp(answer)) !== answer)
    }
    function onNoEnded(isGone: boolean, message = '', errorCode?: number): void {
      const isHeard = isGone || errorCode !== undefined
      // Nobody has agreed, but he has said no all the same.
      if (!isHeard) noteKnownLoss(answer)
      else if (!isGone) showFailureToast(message, errorCode)
      resolve(isHeard)
    }
  })

const underWay = new Set<string>()
/** By booking: ends the pause before the next try. */
const pauses = new Map<string, () => void>()
onExit(() => {
  for (const stopWaiting of pauses.values()) stopWaiting()
})

function isWaitedFor(answer: BookingAnswer): boolean {
  if (!store.getState().session.is_logged_in || !isAnswerUnheard(answer)) return false
  const isBegunSince = !answer.isComing && isHeld(answer)
  const isPast = serverTime() > answer.endsAt
  if (isBegunSince || isPast) forgetAnswer(answer)
  return !isBegunSince && !isPast
}

async function send(answer: BookingAnswer, repeats = 0): Promise<boolean> {
  const key = keyOf(answer)
  pauses.get(key)?.()
  pauses.delete(key)
  if (underWay.has(key) || !isWaitedFor(answer)) return false
  underWay.add(key)
  const { isConnected } = await fetchReachability()
  const isHeard = isConnected && !!(await within(LONGEST_CALL, say(answer)))
  underWay.delete(key)
  if (isHeard) {
    forgetAnswer(answer)
    // His list shows it no longer, and the screen of the job, if he is on it by now, leads him away.
    if (isGone(answer)) EventBus.post('catch_up', {})
  } else {
    const again = () => void send(answer, repeats + 1)
    pauses.set(key, tryLater(again, pauseBefore(Math.max(repeats - QUICK_TRIES, 0))))
  }
  return isHeard
}

/** The server may be within reach again, or the application has started anew. */
export function sendAnswers(): void {
  for (const answer of unheardAnswers()) send(answer)
}

/** Resolves with whether the server has heard it at once. */
export function answerBooking(booking: CurrentTrip, isComing: boolean): Promise<boolean> {
  const { startsAt = NEVER } = listedJobs().find(each => isSameJob(each, booking)) ?? {}
  const due = startsAt === NEVER ? 0 : bookedTime(booking.type, startsAt)
  const answer = { ...booking, isComing, endsAt: Math.max(due, serverTime()) + LONGEST_WAIT }
  keepAnswer(answer)
  return send(answer)
}
