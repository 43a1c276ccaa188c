import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EventBus } from '#/core/EventBus'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { refused } from '#/testing/answerByPath'
import { startSession } from '#/testing/session'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { sessionHandlers } from './judge'

const DRIVER = 'a late driver'
const arrival = { _path: 3, driver_id: 7, cargo_status: 9 }

/** What happens, with the seconds since the press. */
let events: [seconds: number, what: string][] = []
let start = 0
const note = (what: string) => () => void events.push([Math.round((Date.now() - start) / 1000), what])

beforeEach(() => {
  vi.useFakeTimers()
  events = []
  start = Date.now()
  startSession({ user: { id: 7 }, token: 'Bearer 7', is_logged_in: true })
  vi.spyOn(Snackbar, 'show').mockReturnValue(undefined)
  vi.spyOn(sessionHandlers, 'expired').mockReturnValue()
  EventBus.listen('late_answer', DRIVER, note('the phone asks'))
})
afterEach(() => {
  EventBus.removeEventFromKey('late_answer', DRIVER)
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** The server answers a step after so many seconds, and no question about it. */
const answerAfter = (seconds: number, status: number, body: object = {}) =>
  vi.spyOn(window, 'fetch').mockImplementation((_address, init) => {
    if (init?.method !== 'PUT') return new Promise(() => {})
    const reply = Object.assign(new Response('', { status }), { text: async () => JSON.stringify(body) })
    return new Promise((resolve, reject) => {
      setTimeout(resolve, seconds * 1000, reply)
      init.signal?.addEventListener('abort', () => reject(new DOMException('', 'AbortError')))
    })
  })

const step = () => CargoTripApi.updateTripStatus(arrival, note('done'), note('failed'))

test.each<[what: string, answer: Parameters<typeof answerAfter>, events: [number, string][]]>([
  ['a success in time', [10, 200, { status: 1 }], [[10, 'done']]],
  ['a refusal in time', [10, 200, refused(500)], [[10, 'failed']]],
  [
    'a late success',
    [25, 200, { status: 1 }],
    [
      [20, 'failed'],
      [25, 'the phone asks'],
    ],
  ],
  [
    'a late refusal',
    [35, 200, refused(500)],
    [
      [20, 'failed'],
      [35, 'the phone asks'],
    ],
  ],
  [
    'an early error of a proxy',
    [5, 504],
    [
      [5, 'failed'],
      [45, 'the phone asks'],
    ],
  ],
  [
    'a late error of a proxy',
    [30, 504],
    [
      [20, 'failed'],
      [30, 'the phone asks'],
      [70, 'the phone asks'],
    ],
  ],
  [
    'nothing at all',
    [1000, 200],
    [
      [20, 'failed'],
      [60, 'the phone asks'],
      [100, 'the phone asks'],
    ],
  ],
  ['that it no longer knows the driver', [10, 401], []],
])('after a step the server answers %s', async (_, answer, expected) => {
  answerAfter(...answer)
  step()
  await vi.advanceTimersByTimeAsync(200_000)
  expect(events).toEqual(expected)
})

test.each([
  ['the caller has learnt elsewhere what has become of the step', (giveUp?: () => void) => giveUp?.()],
  ['another driver has signed in', () => startSession({ user: { id: 8 }, token: 'Bearer 8' })],
])('a late answer changes nothing once %s', async (_, change) => {
  answerAfter(30, 200, { status: 1 })
  const giveUp = step()
  await vi.advanceTimersByTimeAsync(25_000)
  change(giveUp)
  await vi.advanceTimersByTimeAsync(200_000)
  expect(events).toEqual([[20, 'failed']])
})
