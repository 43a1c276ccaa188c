/*
 * Feeds the marker three fixes and compares the heading last passed to the place's follower, in
 * whole degrees.
 */
import { expect, test, vi } from 'vitest'
import { setSessionField, store } from '#/core/store/store'
import { createDriverMarker } from './createDriverMarker'

test('the car turns with the road and keeps its heading while it stands', () => {
  store.dispatch(setSessionField('current_location', { region: { latitude: 30, longitude: -40 } }))
  const { place, moveTo } = createDriverMarker()
  const drawn = vi.fn()
  place.follow(drawn)
  const headings = [
    { latitude: 30.001, longitude: -40 },
    { latitude: 30.001, longitude: -39.999 },
    { latitude: 30.00101, longitude: -39.99901 },
  ].map(fix => {
    moveTo(fix)
    return Math.round(drawn.mock.lastCall?.[1])
  })
  // The third fix lies about 1.5 m from the second, under the 5 m limit, so 90 stays.
  expect(headings).toEqual([0, 90, 90])
})
