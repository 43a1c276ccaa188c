import { afterEach, expect, test, vi } from 'vitest'
import { EventBus } from './EventBus'

afterEach(() => {
  vi.restoreAllMocks()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  EventBus.removeAllEvent()
})

/** Listens under the owner's tag and notes each call. */
const note = (calls: string[], owner: string, mark = owner) =>
  EventBus.listen('onUserCancel', owner, () => calls.push(mark))

test('calls the listeners of the key in the order in which they registered, with the very same payload', () => {
  const received: unknown[] = []
  EventBus.listen('onUserCancel', 'OnTrip', data => received.push('OnTrip', data))
  EventBus.listen('onAdminCancel', 'OnTrip', () => received.push('other key'))
  EventBus.listen('onUserCancel', 'NewRequest', data => received.push('NewRequest', data))
  const trip = { trip_id: 5 }
  EventBus.post('onUserCancel', trip)
  EventBus.post('onWaitingTimer', trip)
  expect(received).toEqual(['OnTrip', trip, 'NewRequest', trip])
  expect(received[1]).toBe(received[3])
})

test("one removal removes the owner's earliest listener and no other", () => {
  const calls: string[] = []
  const post = () => {
    calls.length = 0
    EventBus.post('onUserCancel', {})
    return calls.join()
  }
  note(calls, 'OnTrip', 'first')
  note(calls, 'NewRequest')
  note(calls, 'OnTrip', 'second')
  EventBus.removeEventFromKey('onUserCancel', 'Chat')
  expect(post()).toBe('first,NewRequest,second')
  EventBus.removeEventFromKey('onUserCancel', 'OnTrip')
  expect(post()).toBe('NewRequest,second')
  EventBus.removeEventFromKey('onUserCancel', 'NewRequest')
  EventBus.removeEventFromKey('onUserCancel', 'NewRequest')
  expect(post()).toBe('second')
  EventBus.removeEventFromKey('onUserCancel', 'OnTrip')
  expect(post()).toBe('')
})

test('a listener added during a post waits for the next one', () => {
  const calls: string[] = []
  EventBus.listen('onUserCancel', 'OnTrip', () => note(calls, 'late'))
  EventBus.post('onUserCancel', {})
  expect(calls).toEqual([])
  EventBus.post('onUserCancel', {})
  expect(calls).toEqual(['late'])
})

test('a listener that throws is reported and keeps the notice from nobody', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  const calls: string[] = []
  const broken = new Error('broken screen')
  EventBus.listen('onUserCancel', 'OnTrip', () => {
    throw broken
  })
  note(calls, 'NewRequest')
  EventBus.post('onUserCancel', {})
  expect(calls).toEqual(['NewRequest'])
  expect(report).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('OnTrip'), broken)
})
