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

// The driver's answer to the reminder of a booking counts as soon as he has pressed the button, even if it has not reached
// the server. The phone keeps the answer and sends it again and again until the server has confirmed it, the driver signs
// out, or the booking is so long ago that nobody needs the answer.

/**
 * Milliseconds for which the phone goes on sending an answer. They begin at the time of the booking, or when the driver
 * answers if that is later.
 */
const LONGEST_WAIT = 1_800_000
/** Milliseconds for one call. Some calls never report a result, as when the session ends meanwhile. */
const LONGEST_CALL = 15_000
/** So many tries follow each other quickly, as a dead spot may be short. */
const QUICK_TRIES = 5

/** The services whose reminders ask for an answer. */
const clients: { [type: number]: Pick<typeof tripApi, 'acceptScheduleApi' | 'rejectScheduleApi'> } = {
  [TRIP_TYPE_NORMAL]: tripApi,
  [TRIP_TYPE_PARCEL_DELIVERY]: ParcelTripApi,
}

/** Sends an answer once. Resolves with whether the server has got it. By then the phone has also updated the booking. */
const say = (answer: BookingAnswer): Promise<boolean> =>
  new Promise(resolve => {
    const client = clients[Number(answer.type)]
    const { user } = store.getState().session
    if (!client || answer.id === undefined || !user?.id) return resolve(true)
    const call = { _path: answer.id, driver_id: user.id }
    if (answer.isComing) client.acceptScheduleApi(call, onYes, onYesFailed)
    else giveBack(answer, (...ends) => client.rejectScheduleApi(call, ...ends), onNoEnded)

    function onYes(): void {
      // If the booking was called off meanwhile, it stays gone.
      if (!isGone(answer)) noteHis(answer)
      resolve(true)
    }
    /**
     * If the server refuses, it may have got the same answer before. The booking's record tells. If that cannot be read,
     * `followUp` resolves with the unchanged booking, and the answer is sent again.
     */
    async function onYesFailed(_message: string, errorCode?: number): Promise<void> {
      resolve(errorCode !== undefined && (await followUp(answer)) !== answer)
    }
    function onNoEnded(isGone: boolean, message = '', errorCode?: number): void {
      const isHeard = isGone || errorCode !== undefined
      // The server has not agreed yet, but the driver has said no, so he knows that the booking is no longer his.
      if (!isHeard) noteKnownLoss(answer)
      else if (!isGone) showFailureToast(message, errorCode)
      resolve(isHeard)
    }
  })

const underWay = new Set<string>()
/** For each booking, the function that ends the pause before the next try. */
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
    // The driver's list removes the booking, and the job's screen closes if it is open.
    if (isGone(answer)) EventBus.post('catch_up', {})
  } else {
    const again = () => void send(answer, repeats + 1)
    pauses.set(key, tryLater(again, pauseBefore(Math.max(repeats - QUICK_TRIES, 0))))
  }
  return isHeard
}

/** Sends all answers that the server has not confirmed. Call this when the server may be within reach again. */
export function sendAnswers(): void {
  for (const answer of unheardAnswers()) send(answer)
}

/** Keeps and sends the driver's answer. Resolves with whether the first try has reached the server. */
export function answerBooking(booking: CurrentTrip, isComing: boolean): Promise<boolean> {
  const { startsAt = NEVER } = listedJobs().find(each => isSameJob(each, booking)) ?? {}
  const due = startsAt === NEVER ? 0 : bookedTime(booking.type, startsAt)
  const answer = { ...booking, isComing, endsAt: Math.max(due, serverTime()) + LONGEST_WAIT }
  keepAnswer(answer)
  return send(answer)
}
