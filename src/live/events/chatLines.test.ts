/*
 * Checks how chatLines tells one line that arrives in several ways from a text that was written
 * twice. The heard lines and the chat store outlive a test, so each test uses a trip number of its
 * own. Fake timers move the clock across the minute that separates the two cases.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CHAT_ADD_MESSAGE } from '#/core/store/ActionTypes'
import { store } from '#/core/store/store'
import { serverTime } from '#/platform/phoneClock'
import { keepTappedLine, readLine, receiveLine } from './chatLines'

let trip = 100
const lineOf = (text: string) => ({ tripId: trip, sender: '31', text })
const kept = () =>
  store
    .getState()
    .chats.chats.filter(({ tripId }) => tripId === trip)
    .map(({ text }) => text)

beforeEach(() => {
  vi.useFakeTimers()
  trip += 1
})
afterEach(() => vi.useRealTimers())

test.each([
  ['link', 'push'],
  ['push', 'link'],
] as const)(
  'a chat message that comes by %s and by %s is added once, even if its notice is tapped',
  (first, second) => {
    expect(receiveLine(lineOf('Hello'), first)).toBe(true)
    keepTappedLine(lineOf('Hello'))
    expect(receiveLine(lineOf('Hello'), second)).toBe(false)
    expect(kept()).toEqual(['Hello'])
  },
)

test('a tap on a notice adds its message if the page that had it was closed, and the push message does not add it again', () => {
  keepTappedLine(lineOf('Hello'))
  // The tap has entered the line as heard, so the push only adds its road to that entry.
  expect(receiveLine(lineOf('Hello'), 'push')).toBe(false)
  expect(kept()).toEqual(['Hello'])
})

test('a text that the rider has written twice is added twice', () => {
  // The two links make two entries. The first push joins the first entry and the second push the
  // other, so two lines remain.
  for (const road of ['link', 'link', 'push', 'push'] as const) receiveLine(lineOf('Hello?'), road)
  expect(kept()).toEqual(['Hello?', 'Hello?'])
  vi.advanceTimersByTime(60_000)
  // Exactly 60,000 ms later the old entries no longer match, because the limit itself is excluded.
  expect(receiveLine(lineOf('Hello?'), 'push')).toBe(true)
  vi.advanceTimersByTime(60_000)
  // The last push is 60,000 ms old, and an age of 30,000 widens the limit to 90,000, so the link
  // joins it.
  expect(receiveLine(lineOf('Hello?'), 'link', 30_000), 'after it has waited for the phone').toBe(false)
})

test('a line that the last page has received is not added again, whichever way it comes', () => {
  const line = {
    _id: 'a',
    text: 'Hello',
    createdAt: new Date(serverTime()),
    user: { _id: '31' },
    tripId: trip,
  }
  // Goes straight to the store, so the list of heard lines is empty, as after a reload.
  store.dispatch({ type: CHAT_ADD_MESSAGE, payload: line })
  for (const road of ['push', 'link'] as const) expect(receiveLine(lineOf('Hello'), road)).toBe(false)
  expect(receiveLine(lineOf('Hello'), 'link')).toBe(true)
  expect(kept()).toEqual(['Hello', 'Hello'])
})

test('the text of a chat message may be outside its record', () => {
  const data = JSON.stringify({ driver_id: 31, trip_id: 8 })
  expect(readLine({ data, message: 'At the gate' })).toEqual({ tripId: 8, sender: '31', text: 'At the gate' })
})
