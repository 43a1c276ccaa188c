/*
 * Gives `createRoad` prepared answers of `getDirectionPath`, and checks what it reports and what
 * it passes to the next call. Each answer serves one call; a call without one runs the real
 * function, on which the test of the way back relies. The road's own screen counts as open unless
 * a test names another.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setTripField, store } from '#/core/store/store'
import { type DirectionPathResult, getDirectionPath } from '#/net/directions/getDirectionPath'
import { createRoad, noRoad, type Stop, stopsAhead } from './createRoad'

vi.mock('#/net/directions/getDirectionPath', { spy: true })

const pickup = { latitude: '30.1', longitude: '-40.1' }
const dropoff = { latitude: 30.2, longitude: -40.2 }
const from = { latitude: 30, longitude: -40 }
const far = { path: [from, { latitude: 30.1, longitude: -40.1 }], distance: 900, time: 5 }
/**
 * The answer for a driver who is still on the known road: it has no `path`. `drawPath` and `ahead`
 * differ so that a mix-up would show, since the first goes to the map and the second becomes the
 * known road.
 */
const near = {
  drawPath: [{ latitude: 30.1, longitude: -40.1 }],
  ahead: [{ latitude: 30.09, longitude: -40.1 }],
  distance: 300,
  time: 2,
}

const onChange = vi.fn()
const answer = (result: DirectionPathResult) => vi.mocked(getDirectionPath).mockResolvedValueOnce(result)

beforeEach(() => {
  onChange.mockClear()
  vi.mocked(getDirectionPath).mockClear()
  vi.spyOn(NavigationService, 'getScreen').mockReturnValue({ key: '', name: 'OnTrip' })
})
afterEach(() => vi.useRealTimers())

test('shows the part of the road that is ahead, and works out the remaining time from the whole road', async () => {
  const road = createRoad('OnTrip', onChange)
  answer(far)
  await road.lead(pickup, from)
  answer(near)
  await road.lead(pickup, from)
  expect(onChange.mock.lastCall).toEqual([{ path: near.drawPath, distance: 300, time: 2 }])
  answer({})
  await road.lead(pickup, from)
  expect(onChange).toHaveBeenCalledTimes(2)
  // The known road is shortened to `ahead` but keeps its 900 metres and 5 minutes, not the 300 and
  // 2 last shown.
  expect(getDirectionPath).toHaveBeenLastCalledWith(expect.objectContaining({ ...far, path: near.ahead }))
})

test('a late answer shows neither the road to the old stop nor a road while another screen is open', async () => {
  const road = createRoad('OnTrip', onChange)
  answer(far)
  const late = road.lead(pickup, from)
  road.clear()
  await late
  expect(onChange.mock.calls).toEqual([[noRoad]])

  answer(far)
  const hidden = road.lead(dropoff, from)
  // The open screen is read only after the answer has come, so a change during the call still
  // counts.
  vi.mocked(NavigationService.getScreen).mockReturnValue({ key: '', name: 'Chat' })
  await hidden
  expect(onChange).toHaveBeenCalledOnce()
})

test('a road that was found while another screen was open is not asked for again', async () => {
  const road = createRoad('OnTrip', onChange)
  vi.mocked(NavigationService.getScreen).mockReturnValue({ key: '', name: 'Chat' })
  answer(far)
  await road.lead(pickup, from)
  answer(near)
  await road.lead(pickup, from)
  expect(getDirectionPath).toHaveBeenLastCalledWith(expect.objectContaining(far))
})

test('one road is looked up at a time, after a failure with a pause, and for a new stop at once', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  const road = createRoad('OnTrip', onChange)
  answer({ path: [] })
  // The second call finds the turn taken and returns. The empty path counts as a failure, after
  // which 2 seconds are too short a pause and 3 are enough.
  await Promise.all([road.lead(pickup, from), road.lead(pickup, from)])
  vi.advanceTimersByTime(2000)
  await road.lead(pickup, from)
  expect(getDirectionPath).toHaveBeenCalledOnce()
  answer({ path: [] })
  vi.advanceTimersByTime(1000)
  await road.lead(pickup, from)
  expect(getDirectionPath).toHaveBeenCalledTimes(2)
  road.clear()
  answer(far)
  await road.lead(dropoff, from)
  expect(onChange).toHaveBeenLastCalledWith(far)
})

test('a driver who left his road, and for whom no other was found, sees it again once he is back on it', async () => {
  const road = createRoad('OnTrip', onChange)
  answer(far)
  await road.lead(pickup, from)
  answer({ path: [] })
  await road.lead(pickup, { latitude: 31, longitude: -40 })
  // Back on the kept road he needs no look-up, so the pause after the failure does not hold this
  // call up.
  answer(near)
  await road.lead(pickup, from)
  expect(onChange).toHaveBeenLastCalledWith({ path: near.drawPath, distance: 300, time: 2 })
})

/** A place so many metres north and east of a corner of the town. */
const at = (north: number, east: number) => ({
  latitude: 30 + north / 110_852,
  longitude: -40 + east / 96_486,
})

test('a driver who comes back from a stop through the same street is led on, not back to the stop', async () => {
  const road = createRoad('OnTrip', onChange)
  // A kilometre north to the stop, back, and half a kilometre east.
  answer({ path: [at(0, 0), at(1000, 0), at(0, 0), at(0, 500)], distance: 2500, time: 5 })
  const left: number[] = []
  // At 990 the road behind him is already cut off, so the second 500 can only match the way back:
  // 500 metres to the corner and 500 east leave 1000. On the whole road it would also match the
  // way out, where 2000 are left.
  for (const north of [0, 500, 990, 500, 100]) {
    await road.lead(at(0, 500), at(north, 0))
    left.push(Math.round(onChange.mock.lastCall?.[0].distance / 100) * 100)
  }
  expect(left).toEqual([2500, 2000, 1500, 1000, 600])
})

// The last column holds the indexes of the stops still to be made. Stops are ticked off in order,
// so a visit to the second does not count before the first is made.
test.each([
  ['before the first stop', true, [at(0, 0), at(400, 0)], [0, 1]],
  ['between two stops', true, [at(0, 0), at(1000, 0), at(700, 0)], [1]],
  ['who was at the second stop before the first', true, [at(0, 500), at(0, 0), at(400, 0)], [0, 1]],
  ['who has made both stops', true, [at(0, 0), at(1000, 0), at(0, 0), at(0, 480)], []],
  ['who has only driven past the stops', false, [at(0, 0), at(1000, 0), at(1700, 0)], [0, 1]],
])('a new road for a driver %s leads past the stops that are left', async (_name, isSlow, driven, left) => {
  const stops = [at(1000, 30), at(20, 500)].map(({ latitude, longitude }) => ({
    latitude: String(latitude),
    longitude,
  }))
  // At one minute a point, the last driver covers 1700 metres in 120 seconds. At 5 metres a second
  // that would take 340, so no time is left in which he could have stood at the stop.
  const path = driven.map((place, index) => ({ ...place, time: index * (isSlow ? 600_000 : 60_000) }))
  store.dispatch(setTripField('currentTrip', { id: 7, status: 5, type: 1 }))
  store.dispatch(
    setTripField('tripPath', [{ trip_id: 7, type: 1, path, distance: 0, pickUpDistance: 0, duration: 0 }]),
  )
  const ahead = left.map(index => stops[index])
  expect(stopsAhead(stops)).toEqual(ahead)
  answer(far)
  const stop: Stop = { ...dropoff, wayPoints: stops }
  await createRoad('OnTrip', onChange).lead(stop, from)
  expect(getDirectionPath).toHaveBeenLastCalledWith(expect.objectContaining({ way_points: ahead }))
})
