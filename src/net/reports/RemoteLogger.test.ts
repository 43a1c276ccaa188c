/*
 * Checks how records written through `RemoteLogger` reach the log service: together, masked,
 * compressed where possible, and once more after a failure. Each test writes records, moves the
 * fake clock and looks at what `fetch` was handed. The mocked `fetch` unpacks each body into
 * `batches`, and `nextBatch` takes it from there. Mock and list are shared by the tests, so both
 * are reset before each one.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { device } from '#/platform/device'
import { waitFor } from '#/testing/waitFor'
import { RemoteLogger } from './RemoteLogger'

const send = vi.fn<typeof fetch>()
const batches: unknown[] = []

/**
 * Gets the records back from the options of a `fetch` call. The `Response` turns a body of any
 * kind into a stream, which is unzipped only if the headers say gzip.
 */
async function listIn({ body, headers }: RequestInit = {}): Promise<unknown> {
  const sent = new Response(body).body
  const isZipped = new Headers(headers).get('Content-Encoding') === 'gzip'
  return new Response(isZipped ? sent?.pipeThrough(new DecompressionStream('gzip')) : sent).json()
}

beforeEach(() => {
  vi.useFakeTimers()
  // Emptied in place, because the array is a constant that the mock also writes to.
  batches.length = 0
  vi.spyOn(window, 'fetch').mockImplementation(send)
  send.mockReset().mockImplementation(async (_, init) => {
    // Unpacking takes time, so `send` counts as called before its batch is in the list.
    batches.push(await listIn(init))
    return new Response()
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const nextBatch = async () => {
  await vi.runAllTimersAsync()
  // Unzipping does not run on the fake clock, so this has to wait. A second batch would make the
  // length 2 and fail the test.
  await waitFor(() => expect(batches).toHaveLength(1))
  return batches.pop()
}

test('records are sent together, each with the attributes of the time when it was written, and without secrets', async () => {
  RemoteLogger.setDefaultAttribute('driver_id', '7')
  RemoteLogger.setDefaultAttribute('apikey', 'C0MPANY')
  const data = { event_name: 'Login', headers: '{"Authorization":"T0KEN","user_id":7}' }
  RemoteLogger.i('Success', data)
  // The batch below still says "Login", so a record must be copied when it is written, not when it
  // is sent.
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
  // Fails once only. The rejected call never reaches `listIn`, so `batches` stays empty until the
  // second attempt.
  send.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  RemoteLogger.w('First', {})
  await vi.runAllTimersAsync()
  // Without this wait the second record could be written before the first attempt, and nothing
  // would be sent again.
  await waitFor(() => expect(send).toHaveBeenCalledOnce())
  RemoteLogger.w('Second', {})
  expect(await nextBatch()).toMatchObject([{ tag: 'First' }, { tag: 'Second' }])
})

// The number is one second less than the expected delay: 59,000 + 1000 ms make a minute, 2000 +
// 1000 ms make three seconds. In the second row the error comes after the first record and
// shortens its wait too.
test.each([
  ['a minute', 59_000, () => {}],
  ['a few seconds, because the page may not live on after an error', 2000, () => RemoteLogger.e('Error', {})],
])('records are sent after %s', async (_, before, then) => {
  RemoteLogger.i('Success', {})
  then()
  await vi.advanceTimersByTimeAsync(before)
  // One timer even after two records: the error's shorter delay replaces the pending one.
  expect(vi.getTimerCount()).toBe(1)
  await vi.advanceTimersByTimeAsync(1000)
  expect(vi.getTimerCount()).toBe(0)
  expect(await nextBatch()).toContainEqual(expect.objectContaining({ tag: 'Success' }))
})

test('a browser that cannot compress sends the records as they are', async () => {
  vi.stubGlobal('CompressionStream', undefined)
  // `restoreAllMocks` does not bring back stubbed globals, so the test does it itself.
  onTestFinished(() => void vi.unstubAllGlobals())
  RemoteLogger.i('Success', {})
  expect(await nextBatch()).toMatchObject([{ tag: 'Success' }])
  expect(send.mock.lastCall?.[1]?.headers).toBeUndefined()
})

test('when the driver leaves the page, the records are sent at once, even if the page ends, and only once', async () => {
  RemoteLogger.setRemoteLogger()
  RemoteLogger.i('Last', {})
  // They are being compressed.
  vi.runAllTimers()
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  // Nothing is awaited after the event, so the request must start while the event is handled.
  // `keepalive` lets it outlive the page.
  expect(send).toHaveBeenCalledWith('/api/remote_log', expect.objectContaining({ keepalive: true }))
  expect(await nextBatch()).toMatchObject([{ tag: 'Last' }])
  RemoteLogger.i('Later', {})
  expect(await nextBatch()).toMatchObject([{ tag: 'Later' }])
  // One request for each record: the compression that was under way must not send "Last" again.
  expect(send).toHaveBeenCalledTimes(2)
})

test('only Android phones send a remote log', async () => {
  vi.spyOn(device, 'os', 'get').mockReturnValue('ios')
  RemoteLogger.e('Error', {})
  // Runs the timers too, because a delayed send would otherwise go unnoticed.
  await vi.runAllTimersAsync()
  expect(send).not.toHaveBeenCalled()
})
