import { expect, test } from 'vitest'
import { setTripField, store } from '#/core/store/store'
import { isOnTrip } from './isOnTrip'

test.each([
  { job: 'taxi', type: 1, busy: [3, 4, 5, 9], idle: [1, 2, 6, 7, 8, 11, 12] },
  { job: 'rental', type: 2, busy: [5], idle: [1, 2, 8] },
  { job: 'corporate', type: 3, busy: [], idle: [3, 5, 9] },
  { job: 'food', type: 7, busy: [4, 5, 6, 7], idle: [1, 2, 3, 8, 9, 10, 11] },
  { job: 'parcel', type: 8, busy: [3, 16, 17], idle: [1, 8, 18, 19] },
  { job: 'cargo', type: 9, busy: [3, 9], idle: [12] },
])('a $job job keeps the driver busy in the statuses $busy, not in $idle', ({ type, busy, idle }) => {
  const isBusy = (status: number) => {
    store.dispatch(setTripField('currentTrip', { id: 5, type, status }))
    return isOnTrip()
  }
  expect([...busy, ...idle].filter(isBusy)).toEqual(busy)
})

test('a driver without a job is not on a trip', () => {
  for (const job of [{}, { id: 5, type: 1 }]) {
    store.dispatch(setTripField('currentTrip', job))
    expect(isOnTrip()).toBe(false)
  }
})
