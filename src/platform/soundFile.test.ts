import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) Version/17.4 Safari/604.1'
const MACINTOSH = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Version/18.0 Safari/605.1.15'
const ANDROID = 'Mozilla/5.0 (Linux; Android 14) Chrome/150.0.0.0 Mobile Safari/537.36'

const loaded: string[] = []
const load = vi.spyOn(HTMLMediaElement.prototype, 'load')
const isActive = vi.spyOn(navigator.userActivation, 'isActive', 'get')
const nameOf = ({ src }: HTMLMediaElement) => src.split('/').at(-1) ?? ''

beforeEach(() => {
  loaded.length = 0
  isActive.mockReturnValue(true)
  load.mockImplementation(function (this: HTMLMediaElement) {
    loaded.push(nameOf(this))
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function openOn(phone: string): Promise<typeof import('./soundFile')> {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(phone)
  return import(/* @vite-ignore */ `/src/platform/soundFile.ts?${crypto.randomUUID()}`)
}

const touch = () => document.body.dispatchEvent(new Event('click', { bubbles: true }))

test.each([
  ['an iPhone', IPHONE],
  ['a Macintosh', MACINTOSH],
])('on %s each sound is loaded once in a touch, but none that plays already', async (_, phone) => {
  const { expectSound, soundFile } = await openOn(phone)
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  play.mockClear()
  const isPaused = vi.spyOn(HTMLMediaElement.prototype, 'paused', 'get')
  isPaused.mockImplementation(function (this: HTMLMediaElement) {
    return !play.mock.contexts.includes(this)
  })
  for (const name of ['ring.mp3', 'beep.mp3']) expectSound(name)
  expectSound('ring.mp3')
  soundFile('beep.mp3').play()
  isActive.mockReturnValue(false)
  touch()
  expect(loaded).toEqual([])
  isActive.mockReturnValue(true)
  touch()
  touch()
  expect(loaded).toEqual(['ring.mp3'])
  isPaused.mockRestore()
})

test('on an iPhone a sound that failed to load is loaded again, by the same player', async () => {
  const { soundFile } = await openOn(IPHONE)
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  play.mockClear()
  soundFile('ring.mp3').play()
  const hasFailed = vi.spyOn(HTMLMediaElement.prototype, 'error', 'get').mockReturnValue({} as MediaError)
  soundFile('ring.mp3').play()
  expect(loaded).toEqual(['ring.mp3'])
  expect(new Set(play.mock.contexts).size).toBe(1)
  hasFailed.mockRestore()
})

/** An Android phone whose output is in this state whenever a sound starts. Gives the contexts that are open. */
function createOutput() {
  const output = { state: 'running' as AudioContextState, currentTime: 0.9 }
  const open = new Set<AudioContext>()
  class Context extends AudioContext {
    constructor() {
      super()
      open.add(this)
    }
    override get state() {
      return output.state
    }
    override get currentTime() {
      return output.currentTime
    }
    override async close() {
      open.delete(this)
      return super.close()
    }
  }
  vi.stubGlobal('AudioContext', Context)
  return { output, open }
}

test.each([
  ['heard', { state: 'running', currentTime: 0.9 }, 0],
  ['refused', { state: 'suspended', currentTime: 0 }, 1],
  ['interrupted', { state: 'suspended', currentTime: 0.1 }, 1],
  ['left without a loudspeaker', { state: 'running', currentTime: 0 }, 1],
] as const)(
  'on an Android phone a sound that is %s is known after a second, and the next one begins anew',
  async (_, state, calls) => {
    const { soundFile } = await openOn(ANDROID)
    const { output, open } = createOutput()
    const decode = vi.spyOn(OfflineAudioContext.prototype, 'decodeAudioData').mockClear()
    const sound = soundFile('new_request_sound.mp3')
    await expect.poll(() => decode).toHaveResolved()
    const onUnheard = vi.fn()
    Object.assign(output, state)
    sound.play({ isRepeated: true, onUnheard })
    // Ends just after the sound's own second.
    await new Promise(done => setTimeout(done, 1000))
    expect(onUnheard).toHaveBeenCalledTimes(calls)

    const [first] = open
    sound.play()
    await expect.poll(() => open.size).toBe(1)
    expect(open).not.toContain(first)
    expect(sound.isPlaying()).toBe(true)
    // A sound that nobody waits for must not begin at some later touch.
    await new Promise(done => setTimeout(done, 1000))
    expect(sound.isPlaying()).toBe(!calls)
    sound.stop()
    expect(open.size).toBe(0)
  },
)

test('a sound that is stopped before it has begun is never played, and its silence is no news', async () => {
  const { soundFile } = await openOn(ANDROID)
  const { open } = createOutput()
  const answer = Promise.withResolvers<Response>()
  const fetching = vi.spyOn(window, 'fetch').mockReturnValueOnce(answer.promise)
  const onUnheard = vi.fn()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const sound = soundFile('beep_twice.mp3')
  sound.play({ onUnheard })
  sound.stop()
  fetching.mockRestore()
  answer.resolve(await fetch('sounds/beep_twice.mp3'))
  const decode = vi.spyOn(OfflineAudioContext.prototype, 'decodeAudioData')
  await expect.poll(() => decode).toHaveResolved()
  vi.advanceTimersByTime(5000)
  expect(onUnheard).not.toHaveBeenCalled()
  expect(open.size).toBe(0)
})

test('on an Android phone each sound can be played to its end, also if it has failed to load at first', async () => {
  const { soundFile } = await openOn(ANDROID)
  const { open } = createOutput()
  vi.spyOn(console, 'log').mockReturnValue()
  const fetching = vi.spyOn(window, 'fetch').mockRejectedValueOnce(new TypeError('No network'))
  soundFile('beep_twice.mp3')
  await expect.poll(() => console.log).toHaveBeenCalled()
  for (const name of ['beep_twice.mp3', 'broadcast_sound.mp3', 'new_request_sound.mp3']) {
    soundFile(name).play()
    await expect.poll(() => open.size).toBe(1)
    const [context] = open
    expect(soundFile(name).isPlaying()).toBe(true)
    soundFile(name).stop()
    expect(open).not.toContain(context)
  }
  expect(fetching).toHaveBeenCalledTimes(4)
})

test.each([
  ['failed to load', () => Promise.reject(new TypeError('No network'))],
  [
    'loaded only after its second, and was refused then',
    async () => {
      await new Promise(done => setTimeout(done, 1200))
      return fetch('sounds/beep_twice.mp3')
    },
  ],
])('on an Android phone a beep that %s does not silence the next ones', async (_, load) => {
  const { soundFile } = await openOn(ANDROID)
  const { output, open } = createOutput()
  Object.assign(output, { state: 'suspended', currentTime: 0 })
  vi.spyOn(console, 'log').mockReturnValue()
  vi.spyOn(window, 'fetch').mockImplementationOnce(load)
  const sound = soundFile('beep_twice.mp3')
  sound.play()
  expect(sound.isPlaying()).toBe(true)
  await expect.poll(sound.isPlaying).toBe(false)
  expect(open.size).toBe(0)
})
