import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { NavigationService } from '#/core/navigation/NavigationService'
import { type DirectionPathResult, getDirectionPath } from '#/net/directions/getDirectionPath'
import { createRoad, noRoad } from './createRoad'

vi.mock('#/net/directions/getDirectionPath')

const pickup = { latitude: '30.1', longitude: '-40.1' }
const dropoff = { latitude: 30.2, longitude: -40.2 }
const from = { latitude: 30, longitude: -40 }
const far = { path: [from, { latitude: 30.1, longitude: -40.1 }], distance: 900, time: 5 }
const near = { drawPath: [{ latitude: 30.1, longitude: -40.1 }], distance: 300, time: 2 }

const onChange = vi.fn()
const answer = (result: DirectionPathResult) => vi.mocked(getDirectionPath).mockResolvedValueOnce(result)

beforeEach(() => {
  onChange.mockClear()
  vi.mocked(getDirectionPath).mockClear()
  vi.spyOn(NavigationService, 'getScreen').mockReturnValue({ key: '', name: 'OnTrip' })
})
afterEach(() => vi.useRealTimers())

test('keeps the whole road and shows what remains of it', async () => {
  const road = createRoad('OnTrip', onChange)
  answer(far)
  await road.lead(pickup, from)
  answer(near)
  await road.lead(pickup, from)
  expect(onChange.mock.lastCall).toEqual([{ path: near.drawPath, distance: 300, time: 2 }])
  answer({})
  await road.lead(pickup, from)
  expect(onChange).toHaveBeenCalledTimes(2)
  expect(getDirectionPath).toHaveBeenLastCalledWith(expect.objectContaining(far))
})

test('a late answer leads neither to the old stop nor onto another screen', async () => {
  const road = createRoad('OnTrip', onChange)
  answer(far)
  const late = road.lead(pickup, from)
  road.clear()
  await late
  expect(onChange.mock.calls).toEqual([[noRoad]])

  answer(far)
  const hidden = road.lead(dropoff, from)
  vi.mocked(NavigationService.getScreen).mockReturnValue({ key: '', name: 'Chat' })
  await hidden
  expect(onChange).toHaveBeenCalledOnce()
})

test('a road that was found beneath another screen is not asked for again', async () => {
  const road = createRoad('OnTrip', onChange)
  vi.mocked(NavigationService.getScreen).mockReturnValue({ key: '', name: 'Chat' })
  answer(far)
  await road.lead(pickup, from)
  answer(near)
  await road.lead(pickup, from)
  expect(getDirectionPath).toHaveBeenLastCalledWith(expect.objectContaining(far))
})

test('a road is asked for once at a time, after none with a pause, and a new one at once', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  const road = createRoad('OnTrip', onChange)
  answer({ path: [] })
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

test('a driver who left his road, and to whom no other was found, sees it again once he is back on it', async () => {
  const road = createRoad('OnTrip', onChange)
  answer(far)
  await road.lead(pickup, from)
  answer({ path: [] })
  await road.lead(pickup, { latitude: 31, longitude: -40 })
  answer(near)
  await road.lead(pickup, from)
  expect(onChange).toHaveBeenLastCalledWith({ path: near.drawPath, distance: 300, time: 2 })
})
