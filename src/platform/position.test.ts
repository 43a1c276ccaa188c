import { afterEach, expect, test, vi } from 'vitest'
import { openTestPage } from '../../phone/openTestPage'

const SETTINGS = `<script id="settings" type="application/json">{"LOCATION_URL": "/car"}</script>
  <script>fetch = parent.fetch</script>`

const car = { latitude: 30, longitude: -40, speed: 12, accuracy: 5, isMock: false }

/** A page of a build whose car the back end drives. */
async function openAtDesk() {
  const address = new URL('./position.ts', import.meta.url).href
  const { module, close } = await openTestPage<typeof import('./position')>(address, SETTINGS)
  return { service: module.positionService, close }
}

afterEach(() => vi.restoreAllMocks())

test('at a desk the phone is where the back end has driven it', async () => {
  const drive = async () => Response.json(car)
  const switchedOff = async () => new Response('', { status: 503 })
  const ask = vi.spyOn(window, 'fetch').mockImplementation(drive)
  const { service, close } = await openAtDesk()
  expect(await service.read()).toEqual(car)
  expect(ask.mock.lastCall?.[0]).toBe('/car')
  ask.mockImplementationOnce(switchedOff)
  await expect(service.read()).rejects.toThrow()

  const onPosition = vi.fn()
  const onLoss = vi.fn()
  ask.mockImplementationOnce(switchedOff)
  const stop = service.follow(onPosition, onLoss)
  await vi.waitFor(() => expect(onPosition).toHaveBeenCalledWith(car), 5000)
  expect(onLoss).toHaveBeenCalledOnce()
  stop()
  close()
})
