import { beforeEach, expect, test, vi } from 'vitest'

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

async function openIn(browser: string) {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(`Mozilla/5.0 ${browser} Safari/604.1`)
  return import(/* @vite-ignore */ `/src/platform/soundFile.ts?${crypto.randomUUID()}`)
}

const touch = () => document.body.dispatchEvent(new Event('click', { bubbles: true }))

test('Safari loads each player once in a touch, but none that plays already', async () => {
  const { expectSound, soundFile } = await openIn('Version/17.4')
  for (const name of ['ring.mp3', 'beep.mp3']) expectSound(name)
  expectSound('ring.mp3')
  vi.spyOn(soundFile('beep.mp3'), 'paused', 'get').mockReturnValue(false)
  isActive.mockReturnValue(false)
  touch()
  expect(loaded).toEqual([])
  isActive.mockReturnValue(true)
  touch()
  touch()
  expect(loaded).toEqual(['ring.mp3'])
})

test('Chromium keeps what it has loaded', async () => {
  const { expectSound, soundFile } = await openIn('Chrome/120.0.0.0')
  expectSound('ring.mp3')
  soundFile('beep.mp3')
  touch()
  expect(loaded).toEqual([])
})

test('a sound that failed to load is loaded again, by the same player', async () => {
  const { soundFile } = await openIn('Version/17.5')
  const player = soundFile('ring.mp3')
  vi.spyOn(player, 'error', 'get').mockReturnValue({} as MediaError)
  expect(soundFile('ring.mp3')).toBe(player)
  expect(loaded).toEqual(['ring.mp3'])
})
