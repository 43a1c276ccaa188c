import { Vibration } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { soundFile } from '#/platform/soundFile'
import { waitFor } from '#/testing/waitFor'
import { tell } from './notices'
import { CANCEL_SOUND, REQUEST_SOUND, RequestSoundPlayer } from './RequestSoundPlayer'

vi.mock('./notices', { spy: true })

const { playSound, stopSound, holdRing } = RequestSoundPlayer

/** The files that are playing. */
const sounding = new Set<string>()
const fileOf = (player: HTMLMediaElement) => player.src.split('/').at(-1) ?? ''

beforeEach(() => {
  sounding.clear()
  vi.clearAllMocks()
  vi.useFakeTimers()
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    sounding.add(fileOf(this))
  })
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(function (this: HTMLMediaElement) {
    sounding.delete(fileOf(this))
  })
  vi.spyOn(Vibration, 'vibrate').mockReturnValue()
  vi.spyOn(Vibration, 'cancel').mockReturnValue()
})
afterEach(() => {
  stopSound()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

const setEdition = (flag: 'vibrateOnNewRequest' | 'repeatRequestSound') => {
  const had = Object.getOwnPropertyDescriptor(EditionConfig, flag)
  Object.defineProperty(EditionConfig, flag, { value: true, configurable: true, writable: true })
  return () =>
    had ? Object.defineProperty(EditionConfig, flag, had) : Reflect.deleteProperty(EditionConfig, flag)
}

test.each([REQUEST_SOUND, CANCEL_SOUND, 'broadcast_sound.mp3'])('the phone can play "%s"', async file => {
  const player = soundFile(file)
  await waitFor(() => expect(player.duration).toBeGreaterThan(0.5))
  expect(player.error).toBeNull()
})

test('a request rings once, without vibration', () => {
  playSound()
  vi.advanceTimersByTime(60_000)
  expect([...sounding]).toEqual([REQUEST_SOUND])
  expect(soundFile(REQUEST_SOUND)).toMatchObject({ loop: false, volume: 1 })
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
  expect(soundFile(REQUEST_SOUND).loop).toBe(true)
  expect(soundFile(CANCEL_SOUND).loop).toBe(false)
})

test('if the edition says so, the phone vibrates until a request is answered, and once for a cancellation', () => {
  const restore = setEdition('vibrateOnNewRequest')
  playSound()
  vi.advanceTimersByTime(2999)
  expect(Vibration.vibrate).not.toHaveBeenCalled()
  vi.advanceTimersByTime(9001)
  expect(vi.mocked(Vibration.vibrate).mock.calls).toEqual([[1000], [1000], [1000], [1000]])
  stopSound()
  expect(Vibration.cancel).toHaveBeenCalled()
  vi.advanceTimersByTime(9000)
  expect(Vibration.vibrate).toHaveBeenCalledTimes(4)

  playSound(CANCEL_SOUND)
  vi.advanceTimersByTime(60_000)
  expect(Vibration.vibrate).toHaveBeenCalledTimes(5)
  restore()
})

test('a popup that closes late only stops its own ring', () => {
  playSound()
  const closeFirst = holdRing()
  playSound()
  const closeSecond = holdRing()
  closeFirst()
  expect([...sounding]).toEqual([REQUEST_SOUND])
  playSound(CANCEL_SOUND)
  closeSecond()
  closeSecond()
  expect([...sounding]).toEqual([CANCEL_SOUND])
  expect(holdRing()).not.toThrow()
})

test.each([
  ['rings at the first touch', false, [REQUEST_SOUND]],
  ['does not ring if it has ended before that', true, []],
])(
  'if the browser refuses to play the ring, a request shows a notice and vibrates, and %s',
  async (_, hasEnded, expected) => {
    vi.spyOn(console, 'log').mockReturnValue()
    vi.mocked(HTMLMediaElement.prototype.play).mockRejectedValueOnce(new DOMException('', 'NotAllowedError'))
    const news = { topic: 'request', job: { type: 1, id: 55 }, message: 'New Trip Request' } as const
    const silence = playSound(REQUEST_SOUND, news)
    await vi.advanceTimersByTimeAsync(0)
    expect(tell).toHaveBeenCalledExactlyOnceWith(news)
    expect(Vibration.vibrate).toHaveBeenCalled()
    if (hasEnded) silence()
    const touch = (isAct: boolean) => {
      vi.spyOn(navigator.userActivation, 'isActive', 'get').mockReturnValue(isAct)
      document.body.dispatchEvent(new Event('touchend', { bubbles: true }))
    }
    // He has only scrolled.
    touch(false)
    expect([...sounding]).toEqual([])
    touch(true)
    expect([...sounding]).toEqual(expected)
    silence()
  },
)
