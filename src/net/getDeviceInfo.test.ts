/*
 * Runs `getDeviceInfo` against a stubbed server and checks the whole record, the id of the phone
 * and the limit on the wait for the address service. The address of that service is set before
 * each test, and spies are undone after it. The second test also touches `localStorage` and a
 * global, which `restoreAllMocks` leaves alone, so it clears up after itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RunSettings } from '#/base/BuildSettings'
import { stubServer } from '#/testing/stubServer'
import { waitFor } from '#/testing/waitFor'
import { getDeviceInfo } from './getDeviceInfo'

beforeEach(() => {
  Object.assign(RunSettings, { IP_ECHO_URL: 'https://echo.test/' })
})
afterEach(() => {
  vi.restoreAllMocks()
})

test('the phone keeps its id, but looks up its public address each time', async () => {
  const server = stubServer({ body: { ip: '203.0.113.7' } })
  const first = await getDeviceInfo()
  expect(first).toEqual({
    DeviceVersion: expect.stringMatching(/^\d+$/),
    DeviceVersionName: expect.stringMatching(/^\d+(\.\d+)+$/),
    DeviceManufacturer: expect.stringMatching(/./),
    DeviceIpAddress: '',
    DeviceId: expect.stringMatching(/^[\da-f]{32}$/),
    publicIp: '203.0.113.7',
  })
  expect(await getDeviceInfo()).toEqual(first)
  // Two calls, two requests: the public address is not kept from the first call, though the result
  // is equal.
  expect(server.requests.map(({ url }) => url.href)).toEqual(Array(2).fill('https://echo.test/?format=json'))
})

test('a page without https gets an id for the phone as well', async () => {
  localStorage.clear()
  // Browsers have `randomUUID` only on secure pages.
  vi.stubGlobal('crypto', Object.create(crypto, { randomUUID: { value: undefined } }))
  // Hands the array back unfilled, which makes the id predictable. The native method would also
  // refuse an object that merely inherits from `crypto`.
  vi.spyOn(crypto, 'getRandomValues').mockImplementation(bytes => bytes)
  stubServer({ body: { ip: '203.0.113.7' } })
  await expect(getDeviceInfo()).resolves.toMatchObject({ DeviceId: '0'.repeat(32) })
  localStorage.clear()
  vi.unstubAllGlobals()
})

test('the look-up gives up soon if the service does not answer', async () => {
  const late = new AbortController()
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(late.signal)
  vi.spyOn(window, 'fetch').mockImplementation(
    (_address, init) => new Promise((_, reject) => init?.signal?.addEventListener('abort', reject)),
  )
  const info = getDeviceInfo()
  // The look-up starts only after the manufacturer, the local address and the id have been
  // awaited, so the limit is not asked for at once.
  await waitFor(() => expect(timeout).toHaveBeenCalled())
  expect(timeout.mock.lastCall?.[0]).toBeLessThanOrEqual(5000)
  late.abort()
  await expect(info).rejects.toBeDefined()
})
