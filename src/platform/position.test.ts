import { afterEach, expect, test, vi } from 'vitest'
import { openTestPage } from '../../phone/openTestPage'

const SETTINGS = `<script id="settings" type="application/json">{"LOCATION_URL": "/car"}</script>
  <script>fetch = parent.fetch</script>`

const car = { latitude: 30, longitude: -40, speed: 12, accuracy: 5, isMock: false }

async function openPage(settings?: string) {
  const address = new URL('./position.ts', import.meta.url).href
  const { module, page, close } = await openTestPage<typeof import('./position')>(address, settings)
  return { service: module.positionService, geolocation: page.navigator.geolocation, close }
}

afterEach(() => vi.restoreAllMocks())

test('a driver is where his phone is', async () => {
  const { service, geolocation, close } = await openPage()
  const found = { coords: car } as unknown as GeolocationPosition
  vi.spyOn(geolocation, 'getCurrentPosition').mockImplementation(onPosition => onPosition(found))
  expect(await service.read()).toEqual(car)

  const clearWatch = vi.spyOn(geolocation, 'clearWatch')
  vi.spyOn(geolocation, 'watchPosition').mockImplementation((onPosition, onError) => {
    onPosition(found)
    for (const code of [2, 1]) onError?.({ code } as GeolocationPositionError)
    return 7
  })
  const onPosition = vi.fn()
  const onLoss = vi.fn()
  service.follow(onPosition, onLoss)()
  expect(onPosition).toHaveBeenCalledWith(car)
  expect(onLoss.mock.calls).toEqual([[false], [true]])
  expect(clearWatch).toHaveBeenCalledWith(7)
  close()
})

test('at a desk the phone is where the back end has driven it', async () => {
  const drive = async () => Response.json(car)
  const switchedOff = async () => new Response('', { status: 503 })
  const cutShort = async () => new Response(new ReadableStream({ start: stream => stream.error() }))
  const ask = vi.spyOn(window, 'fetch').mockImplementation(drive)
  const { service, close } = await openPage(SETTINGS)
  expect(await service.read()).toEqual(car)
  expect(ask.mock.lastCall?.[0]).toBe('/car')
  ask.mockImplementationOnce(switchedOff)
  await expect(service.read()).rejects.toThrow()

  const onPosition = vi.fn()
  const onLoss = vi.fn()
  ask.mockImplementationOnce(cutShort).mockImplementationOnce(switchedOff)
  const stop = service.follow(onPosition, onLoss)
  await vi.waitFor(() => expect(onPosition).toHaveBeenCalledWith(car), 5000)
  expect(onLoss).toHaveBeenCalledOnce()
  stop()
  close()
})
