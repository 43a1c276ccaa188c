/*
 * Runs the location stream on fake timers against a spied `positionService`. Each start hands two
 * callbacks to `follow`; `moveTo` and `lose` take them from the recorded call to play the phone,
 * while `onFix` and `onGps` record what comes out. The beat and the waiting callers live in the
 * module and outlast a stream.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { repeatPosition, setHigherFrequency, startLocationStream } from './locationStream'
import { phoneSwitches } from './phoneSwitches'
import { positionService } from './position'

/** Stands in for the phone's position service, so that the phone moves only when the test says so. */
const unfollow = vi.fn()
const confirm = vi.spyOn(positionService, 'confirm')
const follow = vi.spyOn(positionService, 'follow').mockReturnValue(unfollow)

function moveTo(latitude: number, speed: number | null = null): void {
  // The last call belongs to the newest stream, so after a restart the phone's moves reach that
  // one.
  const [onPosition] = follow.mock.lastCall ?? []
  onPosition?.({ latitude, longitude: 2, accuracy: 8, speed })
}

function lose(isRefused: boolean): void {
  const [, onLoss] = follow.mock.lastCall ?? []
  onLoss?.(isRefused)
}

const onFix = vi.fn()
const onGps = vi.fn()
let stop = () => {}

const latitudes = () => onFix.mock.calls.map(([{ latitude }]) => latitude)

beforeEach(() => {
  vi.useFakeTimers()
  // Empties the records of calls but leaves `follow` its return value, which a stream calls when
  // it stops.
  vi.clearAllMocks()
  confirm.mockImplementation(() => {})
  stop = startLocationStream(onFix, onGps)
})
afterEach(() => {
  stop()
  setHigherFrequency(false)
  phoneSwitches.isLocationMock = undefined
  vi.useRealTimers()
})

test('the position of a phone that does not move is reported again on each beat, once the phone has confirmed it', async () => {
  confirm.mockImplementation(() => queueMicrotask(() => moveTo(1)))
  moveTo(1)
  expect(onFix).toHaveBeenCalledExactlyOnceWith({
    latitude: 1,
    longitude: 2,
    accuracy: 8,
    speed: 0,
    isMock: false,
    age: 0,
  })
  // At 5, 10 and 15 seconds the position is older than 1500 ms, so each beat asks for a
  // confirmation and reports the answer: four reports with the first.
  await vi.advanceTimersByTimeAsync(15_000)
  expect(latitudes()).toEqual([1, 1, 1, 1])
})

test('the position of a moving phone is reported on the same beat, and more often during a job', async () => {
  for (let second = 0; second < 10; second++) {
    moveTo(second, 12)
    await vi.advanceTimersByTimeAsync(1000)
  }
  // Beats fall at 0, 5 and 10 seconds. The position of second 4 is 1000 ms old at the second beat,
  // under the limit of 1500, so it still counts.
  expect(latitudes()).toEqual([0, 4, 9])
  await vi.advanceTimersByTimeAsync(300)
  repeatPosition()
  expect(onFix).toHaveBeenLastCalledWith(expect.objectContaining({ latitude: 9, age: 1300 }))
  setHigherFrequency(true)
  confirm.mockImplementation(() => queueMicrotask(() => moveTo(9)))
  // The new beat counts only from the next timer. The one set by `repeatPosition` at 10.3 seconds
  // still runs to 15.3; the ten seconds after that hold five beats of 2000 ms.
  await vi.advanceTimersByTimeAsync(5000)
  onFix.mockClear()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(onFix).toHaveBeenCalledTimes(5)
})

test('without new positions nothing is reported; the next one is reported at once', async () => {
  moveTo(1)
  await vi.advanceTimersByTimeAsync(1000)
  moveTo(2)
  // Position 2 comes between beats and is 4000 ms old at the next one, so it is never reported.
  await vi.advanceTimersByTimeAsync(60_000)
  const onReported = vi.fn()
  repeatPosition().then(onReported)
  await vi.advanceTimersByTimeAsync(1000)
  expect(latitudes()).toEqual([1])
  expect(onReported).not.toHaveBeenCalled()
  moveTo(3)
  expect(latitudes()).toEqual([1, 3])
  await vi.advanceTimersByTimeAsync(0)
  expect(onReported).toHaveBeenCalled()
})

test('nothing is reported while the position service is off, and the driver is told so once', async () => {
  moveTo(1)
  lose(true)
  lose(true)
  onFix.mockClear()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(onFix).not.toHaveBeenCalled()
  expect(onGps.mock.calls).toEqual([[false]])

  moveTo(3)
  expect(latitudes()).toEqual([3])
  expect(onGps.mock.calls).toEqual([[false], [true]])
})

test('the position service does not count as off in a tunnel, but does after two minutes without a position', async () => {
  moveTo(1)
  lose(false)
  await vi.advanceTimersByTimeAsync(100_000)
  // A repeated loss keeps the time of the first, 100 seconds ago and below the limit of 120;
  // `moveTo(2)` then clears it.
  lose(false)
  moveTo(2)
  expect(onGps).not.toHaveBeenCalled()

  lose(false)
  await vi.advanceTimersByTimeAsync(130_000)
  expect(onGps.mock.calls).toEqual([[false]])
  moveTo(3)
  expect(latitudes().at(-1)).toBe(3)
  expect(onGps.mock.lastCall).toEqual([true])
})

test('the alert about the position service ends with the stream', () => {
  lose(true)
  stop()
  expect(onGps.mock.calls).toEqual([[false], [true]])
})

test('a new live link gets the position at once, and the next one a full beat later', async () => {
  repeatPosition()
  expect(onFix).not.toHaveBeenCalled()
  moveTo(1)
  await vi.advanceTimersByTimeAsync(1000)
  confirm.mockImplementation(() => queueMicrotask(() => moveTo(1)))
  repeatPosition()
  expect(latitudes()).toEqual([1, 1])
  // The extra report at 1 second restarted the timer, so the next turn moves from 5 to 6 seconds.
  await vi.advanceTimersByTimeAsync(4999)
  expect(latitudes()).toHaveLength(2)
  await vi.advanceTimersByTimeAsync(1)
  expect(latitudes()).toHaveLength(3)
  stop()
  repeatPosition()
  expect(latitudes()).toHaveLength(3)
})

test.for(['before', 'while'])(
  'a position asked for %s the live link is restarted comes from the new stream',
  async when => {
    const onAnswer = vi.fn()
    // Here no stream runs, so the request only joins the waiting list; in the other case the
    // stream has no position to give.
    if (when === 'while') stop()
    repeatPosition().then(onAnswer)
    stop()
    await vi.advanceTimersByTimeAsync(5000)
    stop = startLocationStream(onFix, onGps)
    expect(onAnswer).not.toHaveBeenCalled()
    moveTo(4)
    await vi.advanceTimersByTimeAsync(0)
    expect(latitudes()).toEqual([4])
    expect(onAnswer).toHaveBeenCalledOnce()
  },
)

test('a faked position is marked as such', () => {
  phoneSwitches.isLocationMock = true
  moveTo(1)
  expect(onFix).toHaveBeenCalledWith(expect.objectContaining({ isMock: true }))
})

test('a stopped stream reports nothing more', async () => {
  moveTo(1)
  stop()
  onFix.mockClear()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(onFix).not.toHaveBeenCalled()
  expect(unfollow).toHaveBeenCalledOnce()
})
