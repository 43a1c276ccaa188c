/*
 * Checks which address a job's end gets when the map service answers, fails or stays silent, and
 * how often the service is asked. The lookup is one shared mock that each test gives its own
 * behaviour, and fake timers replace real waiting. Positions are given as metres south of a fixed
 * destination, so the 50 m and 20 m limits can be tested directly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getAddressFromLatLng } from '#/live/location/LocationService'
import { createEndAddress } from './createEndAddress'

vi.mock('#/live/location/LocationService', () => ({ getAddressFromLatLng: vi.fn() }))

/** A place so many metres before the destination. */
const before = (metres: number) => ({ latitude: 30 - metres / 110_852.45, longitude: -40 })
const create = () => createEndAddress(() => ({ latitude: '30', longitude: -40, address: 'Pier 4' }))

const asked = vi.mocked(getAddressFromLatLng)
const silence = () => new Promise<string>(() => {})
/**
 * A failed lookup still resolves, with the coordinates as text; `find` recognises them by
 * comparing with `inFigures`.
 */
const failure = async ({ latitude, longitude }: { latitude: number; longitude: number }) =>
  `${latitude},${longitude}`

beforeEach(() => {
  vi.useFakeTimers()
  asked.mockReset()
})
afterEach(() => vi.useRealTimers())

const coordinates = `${before(500).latitude},-40`

test.each([
  { service: 'answers', answer: async () => 'Quay 1', metres: 0, address: 'Quay 1' },
  { service: 'is silent', answer: silence, metres: 0, wait: 2000, address: 'Pier 4' },
  { service: 'is silent', answer: silence, metres: 500, wait: 2000, address: coordinates },
  { service: 'fails', answer: failure, metres: 0, address: 'Pier 4' },
  { service: 'fails', answer: failure, metres: 500, address: coordinates },
  { service: 'is out of reach', answer: async () => '', metres: 0, address: 'Pier 4' },
  { service: 'is out of reach', answer: async () => '', metres: 500, address: '' },
])(
  'a job that ends $metres m from its destination while the map service $service has the address "$address"',
  async ({ answer, metres, wait = 0, address }) => {
    asked.mockImplementation(answer)
    const found = vi.fn()
    create().find(before(metres)).then(found)
    await vi.advanceTimersByTimeAsync(wait)
    expect(found).toHaveBeenCalledExactlyOnceWith(address)
  },
)

test('the address is asked for while the driver approaches, and is there when he arrives', async () => {
  // The limit 29.9998 lies about 22 m before the destination, so the question from 45 m gets "Far"
  // and the one from 20 m "Quay 1".
  asked.mockImplementation(
    ({ latitude }) =>
      new Promise(resolve => setTimeout(resolve, 5000, latitude > 29.9998 ? 'Quay 1' : 'Far')),
  )
  const address = create()
  for (const metres of [300, 60, 45, 30, 20, 10, 10]) await address.approach(before(metres))
  const places = asked.mock.calls.map(([place]) => place)
  // 300 and 60 are beyond 50 m. 30 is only 15 m from 45, so that question still serves; 20 is 25 m
  // away and asks anew; 10 reuses it.
  expect(places).toEqual([before(45), before(20)])
  await vi.advanceTimersByTimeAsync(5000)
  await expect(address.find(before(10))).resolves.toBe('Quay 1')
  expect(asked).toHaveBeenCalledTimes(2)
})

test("if the map service has failed on the way, the destination's own address is taken", async () => {
  asked.mockImplementation(failure)
  const address = create()
  await address.approach(before(15))
  await expect(address.find(before(0))).resolves.toBe('Pier 4')
  // The coordinates are not an empty answer, so the question from 15 m is kept and reused at 0 m.
  expect(asked).toHaveBeenCalledOnce()
})

test('an address that was asked for without a network is asked for again', async () => {
  asked.mockResolvedValueOnce('').mockResolvedValueOnce('Quay 1')
  const address = create()
  await expect(address.find(before(0))).resolves.toBe('Pier 4')
  await expect(address.find(before(0))).resolves.toBe('Quay 1')
})

test('the time in which the driver takes a proof counts towards the wait for a silent map service', async () => {
  asked.mockImplementation(silence)
  const address = create()
  // Not awaited: `prepare` starts the time limit, which is stored with the question, and `find`
  // then joins it.
  address.prepare(before(0))
  await vi.advanceTimersByTimeAsync(2000)
  const found = vi.fn()
  address.find(before(0)).then(found)
  // Advancing by zero only lets pending promises settle, so a limit begun anew by `find` would
  // fail here.
  await vi.advanceTimersByTimeAsync(0)
  expect(found).toHaveBeenCalledExactlyOnceWith('Pier 4')
})
