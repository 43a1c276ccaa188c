import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { store } from '#/core/store/store'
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
] as const)('a line that comes by %s and %s is kept once, also with a tap on its notice', (first, second) => {
  expect(receiveLine(lineOf('Hello'), first)).toBe(true)
  keepTappedLine(lineOf('Hello'))
  expect(receiveLine(lineOf('Hello'), second)).toBe(false)
  expect(kept()).toEqual(['Hello'])
})

test('a notice that outlived its page brings its line back, before the push message does', () => {
  keepTappedLine(lineOf('Hello'))
  expect(receiveLine(lineOf('Hello'), 'push')).toBe(false)
  expect(kept()).toEqual(['Hello'])
})

test('what the rider writes twice stands there twice', () => {
  for (const road of ['link', 'link', 'push', 'push'] as const) receiveLine(lineOf('Hello?'), road)
  expect(kept()).toEqual(['Hello?', 'Hello?'])
  vi.advanceTimersByTime(60_000)
  expect(receiveLine(lineOf('Hello?'), 'push')).toBe(true)
  vi.advanceTimersByTime(60_000)
  expect(receiveLine(lineOf('Hello?'), 'link', 30_000), 'after it has waited for the phone').toBe(false)
})

test('the words of a line may stand beside its record', () => {
  const data = JSON.stringify({ driver_id: 31, trip_id: 8 })
  expect(readLine({ data, message: 'At the gate' })).toEqual({ tripId: 8, sender: '31', text: 'At the gate' })
})
