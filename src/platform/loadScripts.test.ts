import { afterEach, expect, test, vi } from 'vitest'
import { loadScripts } from './loadScripts'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const noNetwork = () => Promise.reject(new TypeError('Failed to fetch'))
const breaksOff = async () =>
  new Response(new ReadableStream({ pull: stream => stream.error(new TypeError()) }))
const missing = async () => new Response('', { status: 404 })
const outage = async () => new Response('', { status: 502 })
const page = async () => new Response('<html>', { headers: { 'Content-Type': 'text/html; charset=utf-8' } })

test.each([
  ['cannot be reached', noNetwork, 0],
  ['breaks off in the middle', breaksOff, 0],
  ['cannot answer now', outage, 3000],
  ['does not have it', missing, 30_000],
  ['sends a page in its place', page, 30_000],
])('if the server %s, a script is not imported yet, and asked for again', async (_, answer, pause) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const names = ['whole', 'faulty'].map(name => `/assets/${name}-${Math.random()}.js`)
  const fetching = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response('1'))
  fetching.mockImplementationOnce(async () => new Response('1')).mockImplementationOnce(answer)
  const load = vi.fn(async () => 'part')
  await expect(loadScripts(load, names)).rejects.toBeDefined()
  if (pause) {
    await vi.advanceTimersByTimeAsync(pause - 1)
    await expect(loadScripts(load, names)).rejects.toBeDefined()
  }
  expect(load).not.toHaveBeenCalled()
  expect(fetching).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1)
  expect(await loadScripts(load, names)).toBe('part')
  expect(fetching).toHaveBeenCalledTimes(3)
  expect(await loadScripts(load, names)).toBe('part')
  expect(fetching).toHaveBeenCalledTimes(3)
})

test('a server that cannot answer for long is asked ever less often', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const fetching = vi.spyOn(window, 'fetch').mockImplementation(outage)
  for (let second = 0; second < 40; second++) {
    await expect(loadScripts(async () => 'part', ['/assets/late.js'])).rejects.toBeDefined()
    await vi.advanceTimersByTimeAsync(1000)
  }
  expect(fetching).toHaveBeenCalledTimes(4)
})
