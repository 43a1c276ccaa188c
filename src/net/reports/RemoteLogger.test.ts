import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { device } from '#/platform/device'
import { waitFor } from '#/testing/waitFor'
import { RemoteLogger } from './RemoteLogger'

const send = vi.fn<typeof fetch>()
const batches: unknown[] = []

beforeEach(() => {
  vi.useFakeTimers()
  batches.length = 0
  vi.spyOn(window, 'fetch').mockImplementation(send)
  send.mockReset().mockImplementation(async (_, init) => {
    batches.push(JSON.parse(await new Response(init?.body).text()))
    return new Response()
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const nextBatch = async () => {
  await vi.runAllTimersAsync()
  await waitFor(() => expect(batches).toHaveLength(1))
  return batches.pop()
}

test('records are sent together, each with the attributes of the time when it was written, and without secrets', async () => {
  RemoteLogger.setDefaultAttribute('driver_id', '7')
  RemoteLogger.setDefaultAttribute('apikey', 'C0MPANY')
  const data = { event_name: 'Login', headers: '{"Authorization":"T0KEN","user_id":7}' }
  RemoteLogger.i('Success', data)
  data.event_name = 'changed later'
  RemoteLogger.setDefaultAttribute('driver_id', '8')
  RemoteLogger.e('Error', { errorMsg: 'No way', card: { card_no: 4111111111111111, cvv: '123' } })
  expect(send).not.toHaveBeenCalled()

  expect(await nextBatch()).toEqual([
    {
      time: expect.any(Number),
      priority: 4,
      tag: 'Success',
      attributes: { driver_id: '7', apikey: '********' },
      data: { event_name: 'Login', headers: '{"Authorization":"********","user_id":7}' },
    },
    {
      time: expect.any(Number),
      priority: 6,
      tag: 'Error',
      attributes: { driver_id: '8', apikey: '********' },
      data: { errorMsg: 'No way', card: { card_no: '********', cvv: '********' } },
    },
  ])
})

test('records that could not be sent go out with the next batch', async () => {
  send.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  RemoteLogger.w('First', {})
  await vi.runAllTimersAsync()
  RemoteLogger.w('Second', {})
  expect(await nextBatch()).toMatchObject([{ tag: 'First' }, { tag: 'Second' }])
})

test('when the driver leaves the page, the records are sent at once, even if the page ends', () => {
  RemoteLogger.setRemoteLogger()
  RemoteLogger.i('Last', {})
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  expect(send).toHaveBeenCalledWith('/api/remote_log', expect.objectContaining({ keepalive: true }))
})

test('only Android phones send a remote log', async () => {
  vi.spyOn(device, 'os', 'get').mockReturnValue('ios')
  RemoteLogger.e('Error', {})
  await vi.runAllTimersAsync()
  expect(send).not.toHaveBeenCalled()
})
