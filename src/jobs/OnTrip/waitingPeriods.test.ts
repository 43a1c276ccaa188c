/*
 * Checks that waiting time is counted by what has really passed, whatever happens to the phone's
 * clock. Two clocks are played: serverTime, which the mocked fetch sends in its Date header, and
 * the faked phone time. Moving both means that time passes, while moving the phone's alone means
 * that somebody set it. After such a change the tests await settleClock before they look at the
 * store.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { settleClock } from '#/core/store/jobClock'
import { note, notesOf } from '#/core/store/jobNotes'
import { setTripField, store } from '#/core/store/store'
import { clockDoubt } from '#/platform/phoneClock'
import { isWaiting, secondsWaited, startStopWaiting } from './waitingPeriods'

const MINUTE = 60_000
/**
 * Without a user_id, tellRiderOfWaiting returns before it sends a message.
 */
const trip = { id: 51, trip_status: 5 }

/** The server's clock. */
let serverTime = 0

function pass(minutes: number): void {
  serverTime += minutes * MINUTE
  vi.advanceTimersByTime(minutes * MINUTE)
}

function setClock(minutes: number): void {
  vi.setSystemTime(Date.now() + minutes * MINUTE)
}

/** While the phone sleeps, the page's own clock stands still. */
function sleep(minutes: number): void {
  serverTime += minutes * MINUTE
  setClock(minutes)
}

async function behindOther(work: () => void): Promise<void> {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  work()
  // The getter is restored before the second event, so that a listener that reads it then finds
  // the page visible.
  hidden.mockRestore()
  document.dispatchEvent(new Event('visibilitychange'))
  await settleClock()
}

beforeEach(async () => {
  // This is a whole second, and the shifts below are too, since toUTCString drops milliseconds.
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  serverTime = Date.now()
  vi.spyOn(window, 'fetch').mockImplementation(
    async () => new Response(null, { headers: { Date: new Date(serverTime).toUTCString() } }),
  )
  clockDoubt.since()
  await settleClock()
  // The store outlives a test, so the periods of the previous one are removed.
  note({ type: 1, id: 51 }, { waitingTimers: undefined })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test.each<[how: string, change: () => void | Promise<void>, minutes: number]>([
  ['is set forward', () => setClock(30), 2],
  ['is set back', () => setClock(-3.5), 2],
  ['is set forward while another application is open', () => behindOther(() => setClock(30)), 2],
  ['runs on while the phone sleeps', () => behindOther(() => sleep(30)), 32],
  [
    'runs on while the phone sleeps before the page has noticed that it is hidden',
    () => {
      sleep(30)
      return settleClock()
    },
    32,
  ],
  [
    'is set back, and the phone sleeps',
    () =>
      behindOther(() => {
        setClock(-30)
        sleep(10)
      }),
    12,
  ],
])('the rider pays for the time that has passed, even if the clock %s', async (_how, change, minutes) => {
  pass(1)
  startStopWaiting(trip)
  pass(1)
  await change()
  pass(1)
  expect(isWaiting(trip)).toBe(true)
  startStopWaiting(trip)
  pass(1)
  // The minutes before the start and after the stop do not count: the last row gives 1 + 10 + 1 =
  // 12 minutes, so 720 seconds.
  expect(secondsWaited(trip, 5)).toBe(minutes * 60)
  const [period] = notesOf({ type: 1, id: 51 }).waitingTimers ?? []
  // The end was stamped one minute ago, and must agree with the phone's clock as it is set now.
  expect(period?.end).toBe(Math.floor(Date.now() / 1000) - 60)
})

test('setting the clock moves the arrival of a kept request along, and changes nothing else of it', async () => {
  const arrival = Date.now()
  const request = { id: 55, status: 1, type: 1 } as const
  store.dispatch(setTripField('coveredRequests', [{ request, arrival, isAccepted: true }]))
  setClock(30)
  await behindOther(() => {})
  expect(store.getState().trip.coveredRequests).toEqual([
    { request, arrival: arrival + 30 * MINUTE, isAccepted: true },
  ])
})
