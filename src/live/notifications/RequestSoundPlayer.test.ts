/*
 * Checks when the ring of a request and the beep of a cancellation start, repeat, vibrate and
 * stop. The sound files are replaced by a map that `play` fills and `stop` empties, so a test
 * reads from it what would be heard. The player itself is real and keeps its own record of playing
 * sounds from one test to the next, so `stopSound` runs after each test.
 */
import { Vibration } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { soundFile } from '#/platform/soundFile'
import { tell } from './notices'
import { CANCEL_SOUND, REQUEST_SOUND, RequestSoundPlayer } from './RequestSoundPlayer'

vi.mock('./notices', { spy: true })
vi.mock('#/platform/soundFile', { spy: true })

const { playSound, stopSound, holdRing } = RequestSoundPlayer

type Play = NonNullable<Parameters<ReturnType<typeof soundFile>['play']>[0]>

/** The files that are playing, and how. */
const sounding = new Map<string, Play>()

beforeEach(() => {
  sounding.clear()
  vi.clearAllMocks()
  vi.useFakeTimers()
  // Keeps the options of `play`, so that a test can read `isRepeated` or call `onUnheard` itself.
  vi.mocked(soundFile).mockImplementation(name => ({
    load() {},
    play: (options = {}) => sounding.set(name, options),
    stop: () => sounding.delete(name),
    isPlaying: () => sounding.has(name),
  }))
  vi.spyOn(Vibration, 'vibrate').mockReturnValue()
  vi.spyOn(Vibration, 'cancel').mockReturnValue()
})
afterEach(() => {
  // Must come first, because it may still have to clear a fake interval and call the mocked
  // `Vibration.cancel`.
  stopSound()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

/**
 * Turns a flag on and returns the function that undoes it. The player reads the flags only within
 * `playSound`, so a test may undo this before it checks the outcome.
 */
const setEdition = (flag: 'vibrateOnNewRequest' | 'repeatRequestSound') => {
  const had = Object.getOwnPropertyDescriptor(EditionConfig, flag)
  Object.defineProperty(EditionConfig, flag, { value: true, configurable: true, writable: true })
  return () =>
    had ? Object.defineProperty(EditionConfig, flag, had) : Reflect.deleteProperty(EditionConfig, flag)
}

test('a request rings once, without vibration', () => {
  playSound()
  vi.advanceTimersByTime(60_000)
  expect([...sounding.keys()]).toEqual([REQUEST_SOUND])
  expect(sounding.get(REQUEST_SOUND)).toMatchObject({ isRepeated: false })
  expect(Vibration.vibrate).not.toHaveBeenCalled()
  stopSound()
  stopSound()
  expect(sounding.size).toBe(0)
})

test('if the edition says so, the ring is repeated, but not the beep', () => {
  const restore = setEdition('repeatRequestSound')
  playSound()
  playSound(CANCEL_SOUND)
  restore()
  expect(sounding.get(REQUEST_SOUND)).toMatchObject({ isRepeated: true })
  expect(sounding.get(CANCEL_SOUND)).toMatchObject({ isRepeated: false })
})

test('if the edition says so, the phone vibrates until a request is answered, and once for a cancellation', () => {
  const restore = setEdition('vibrateOnNewRequest')
  playSound()
  vi.advanceTimersByTime(2999)
  expect(Vibration.vibrate).not.toHaveBeenCalled()
  // The first pulse comes after one whole period of 3000 ms. 2999 + 9001 = 12000, so there are
  // four, at 3, 6, 9 and 12 seconds.
  vi.advanceTimersByTime(9001)
  expect(vi.mocked(Vibration.vibrate).mock.calls).toEqual([[1000], [1000], [1000], [1000]])
  stopSound()
  expect(Vibration.cancel).toHaveBeenCalled()
  vi.advanceTimersByTime(9000)
  expect(Vibration.vibrate).toHaveBeenCalledTimes(4)

  playSound(CANCEL_SOUND)
  // Twenty periods pass, but the interval of a beep clears itself at its first pulse, so the count
  // only goes from 4 to 5.
  vi.advanceTimersByTime(60_000)
  expect(Vibration.vibrate).toHaveBeenCalledTimes(5)
  restore()
})

test('a popup that closes late only stops its own ring', () => {
  playSound()
  const closeFirst = holdRing()
  playSound()
  const closeSecond = holdRing()
  // The second `playSound` has put its own stop function in the place of this one, which therefore
  // does nothing.
  closeFirst()
  expect([...sounding.keys()]).toEqual([REQUEST_SOUND])
  playSound(CANCEL_SOUND)
  closeSecond()
  closeSecond()
  expect([...sounding.keys()]).toEqual([CANCEL_SOUND])
  expect(holdRing()).not.toThrow()
})

test.each([
  ['rings at the first touch', false, [REQUEST_SOUND]],
  ['does not ring if it has ended before that', true, []],
])(
  'if the driver cannot hear the ring, a request shows a notice and vibrates, and %s',
  (_, hasEnded, expected) => {
    const news = { topic: 'request', job: { type: 1, id: 55 }, message: 'New Trip Request' } as const
    const silence = playSound(REQUEST_SOUND, news)
    const { onUnheard } = sounding.get(REQUEST_SOUND) ?? {}
    // Nothing is heard now, but the player still counts the request as ringing. Otherwise
    // `onUnheard` would do nothing.
    sounding.clear()
    onUnheard?.()
    expect(tell).toHaveBeenCalledExactlyOnceWith(news)
    expect(Vibration.vibrate).toHaveBeenCalled()
    if (hasEnded) silence()
    const touch = (isAct: boolean) => {
      vi.spyOn(navigator.userActivation, 'isActive', 'get').mockReturnValue(isAct)
      document.body.dispatchEvent(new Event('touchend', { bubbles: true }))
    }
    // He has only scrolled.
    touch(false)
    expect([...sounding.keys()]).toEqual([])
    touch(true)
    expect([...sounding.keys()]).toEqual(expected)
    silence()
    // An iPhone may refuse the ring only after the request has gone.
    onUnheard?.()
    expect(tell).toHaveBeenCalledOnce()
  },
)
