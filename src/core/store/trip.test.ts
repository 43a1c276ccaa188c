/*
 * Calls the `trip` reducer directly with plain states, so no store is involved. The tests follow
 * what a write to `currentTrip`, `trip` or `isArriving` does to the fields that depend on it.
 */
import { expect, test } from 'vitest'
import { setTripField } from './actions'
import type { CurrentTrip, TripSlice } from './TripSlice'
import { trip } from './trip'

const first: TripSlice = { tripPath: [], jobNotes: {}, newTripTimestamp: 0, currentTrip: {}, nextTrip: {} }
const withJob = (job: CurrentTrip, state = first) => trip(state, setTripField('currentTrip', job))

// The rows lie around the status from which a service counts as arriving: a taxi turns between 3
// and 4, food between 4 and 5.
test.each([
  { job: 'taxi', type: 1, status: 3, arriving: false },
  { job: 'taxi', type: 1, status: 4, arriving: true },
  { job: 'taxi', type: 1, status: 9, arriving: true },
  { job: 'rental', type: 2, status: 4, arriving: true },
  { job: 'parcel', type: 8, status: 3, arriving: false },
  { job: 'food', type: 7, status: 4, arriving: false },
  { job: 'food', type: 7, status: 5, arriving: true },
])('a $job job in status $status: arriving $arriving', ({ type, status, arriving }) => {
  // Starts from the opposite flag, so a reducer that merely kept the old value would fail.
  expect(withJob({ id: 1, type, status }, { ...first, isArriving: !arriving }).isArriving).toBe(arriving)
})

// No arriving status is found for type 9, so the reducer hands back the flag it had, even when
// that is undefined.
test.each([undefined, true, false])('a cargo job leaves the arriving flag as it was: %s', isArriving => {
  expect(withJob({ id: 1, type: 9, status: 4 }, { ...first, isArriving }).isArriving).toBe(isArriving)
})

test('codes that the server sends as text are stored as numbers', () => {
  // Only type and status become numbers, and that happens before the flag is worked out; the id
  // stays text.
  const job = { id: '12', type: '8', status: '11' } as unknown as CurrentTrip
  expect(withJob(job)).toMatchObject({ currentTrip: { id: '12', type: 8, status: 11 }, isArriving: true })
})

test('when the record of the current job is cleared, `currentTrip` is cleared too', () => {
  const running = { ...withJob({ id: 1, type: 1, status: 4 }), trip: { id: 1 } }
  expect(trip(running, setTripField('trip', { id: 1, trip_status: 9 })).currentTrip).toEqual(
    running.currentTrip,
  )
  for (const none of [{}, undefined]) {
    // `isArriving` stays true, because clearing the record returns before the flag is worked out
    // again.
    expect(trip(running, setTripField('trip', none))).toMatchObject({ currentTrip: {}, isArriving: true })
    expect(trip(running, setTripField('trip', none)).currentTrip).toEqual({})
  }
  // The reducer must build a new state and leave the one it was given as it was.
  expect(running.currentTrip.id).toBe(1)
})

test('the arriving flag can be written by itself', () => {
  const delivered = withJob({ id: 1, type: 7, status: 8 })
  expect(trip(delivered, setTripField('isArriving', false)).isArriving).toBe(false)
})
