/*
 * Checks the promises that listeners rely on: the order of calls, removal one at a time, and that
 * neither a new nor a broken listener disturbs a post under way. The bus is one object shared by
 * all tests here, so it is emptied after each of them.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { EventBus } from './EventBus'

// The order counts: `removeAllEvent` writes to the console, so the log is silenced before it, and
// after the restore that would undo the silencing.
afterEach(() => {
  vi.restoreAllMocks()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  EventBus.removeAllEvent()
})

/** Adds a listener for this owner that records each call. */
const note = (calls: string[], owner: string, mark = owner) =>
  EventBus.listen('onUserCancel', owner, () => calls.push(mark))

test("calls the key's listeners in the order in which they were added, with the very same payload", () => {
  const received: unknown[] = []
  EventBus.listen('onUserCancel', 'OnTrip', data => received.push('OnTrip', data))
  EventBus.listen('onAdminCancel', 'OnTrip', () => received.push('other key'))
  EventBus.listen('onUserCancel', 'NewRequest', data => received.push('NewRequest', data))
  const trip = { trip_id: 5 }
  EventBus.post('onUserCancel', trip)
  EventBus.post('onWaitingTimer', trip)
  expect(received).toEqual(['OnTrip', trip, 'NewRequest', trip])
  // `toEqual` would also accept a copy; this demands the same object.
  expect(received[1]).toBe(received[3])
})

test("one call removes only the owner's earliest listener", () => {
  const calls: string[] = []
  const post = () => {
    // Emptied first, so that the result names only the listeners of this post.
    calls.length = 0
    EventBus.post('onUserCancel', {})
    return calls.join()
  }
  note(calls, 'OnTrip', 'first')
  note(calls, 'NewRequest')
  note(calls, 'OnTrip', 'second')
  // An owner without a listener for the key changes nothing.
  EventBus.removeEventFromKey('onUserCancel', 'Chat')
  expect(post()).toBe('first,NewRequest,second')
  EventBus.removeEventFromKey('onUserCancel', 'OnTrip')
  expect(post()).toBe('NewRequest,second')
  EventBus.removeEventFromKey('onUserCancel', 'NewRequest')
  // The second removal finds no listener of this owner and must leave the other's alone.
  EventBus.removeEventFromKey('onUserCancel', 'NewRequest')
  expect(post()).toBe('second')
  EventBus.removeEventFromKey('onUserCancel', 'OnTrip')
  expect(post()).toBe('')
})

// `listen` stores a new list instead of extending the old one, so the running loop never sees the
// addition.
test('a listener added during a post is first called at the next post', () => {
  const calls: string[] = []
  EventBus.listen('onUserCancel', 'OnTrip', () => note(calls, 'late'))
  EventBus.post('onUserCancel', {})
  expect(calls).toEqual([])
  // This post adds a second late listener, but calls only the one from the post before.
  EventBus.post('onUserCancel', {})
  expect(calls).toEqual(['late'])
})

test('if a listener throws, that is reported and the other listeners are still called', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  const calls: string[] = []
  const broken = new Error('broken screen')
  EventBus.listen('onUserCancel', 'OnTrip', () => {
    throw broken
  })
  note(calls, 'NewRequest')
  EventBus.post('onUserCancel', {})
  expect(calls).toEqual(['NewRequest'])
  // The report has to name the owner, or nobody could tell which listener broke.
  expect(report).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('OnTrip'), broken)
})
