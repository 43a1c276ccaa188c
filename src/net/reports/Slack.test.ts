/*
 * Checks the text of the reports that `Slack.post` sends, and when it sends them again. `fetch`,
 * the connection, the open screen and the edition's name are spies that last for the whole run, so
 * `beforeEach` gives them their usual answers again. `reports` decodes the form body of each
 * request back into the message. A report is sent only if the run settings name an address for it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import { store } from '#/core/store/store'
import { Slack } from './Slack'

const send = vi.spyOn(window, 'fetch')
const online = vi.spyOn(navigator, 'onLine', 'get')
const route = vi.spyOn(NavigationService, 'getRoute')
const appName = vi.spyOn(EditionConfig, 'appDisplayName', 'get')

beforeEach(() => {
  vi.useFakeTimers()
  // The usual answer is a failure on purpose: a report must count as delivered all the same.
  send.mockReset().mockImplementation(async () => new Response('', { status: 500 }))
  online.mockReturnValue(true)
  route.mockReturnValue({ key: 'k', name: 'MainHome' })
  appName.mockReturnValue('City Cabs')
  const { session } = store.getState()
  const change = {
    user: { id: 7 },
    company: { company_id: 3, company_uuid: 'C0MPANY' },
    deviceInfo: undefined,
  }
  // Replaces three members and keeps the rest of the session.
  store.dispatch({ type: RESTORE_SLICES, payload: { session: { ...session, ...change } } })
})

afterEach(() => {
  vi.useRealTimers()
})

/** The reports as the team chat gets them. */
const reports = () =>
  send.mock.calls.map(([, init]) => JSON.parse(new URLSearchParams(String(init?.body)).get('payload') ?? ''))

test('a report arrives as it was written, without its secrets', async () => {
  // A record that holds itself makes `JSON.stringify` throw. Its line stays in the report, but
  // without a value.
  const circle: Record<string, unknown> = {}
  circle.self = circle
  await Slack.post({
    event: 'Timeout & more',
    message: '100 % = "1+1"\n€',
    absent: null,
    empty: '',
    isFatal: false,
    circle,
    otp: 1234,
    data: { data: { token: 'T0KEN', name: 'Ada', live: '{"new_password":"PASSW0RD","id":5}' } },
  })
  // `absent` has no line, while `empty` and `false` keep theirs. The line break in the message
  // survives, and the last empty string stands for the break that ends each line.
  expect(reports()).toEqual([
    {
      text: [
        '*:bim:* : *City Cabs - Driver App Error*',
        '*companyId* : 3',
        '*apiKey* : ********',
        '*userId* : 7',
        '*appInfo* : {"user_type":"2","device_type":"A","platform":"driver_web","screen":"MainHome","network_type":"unknown"}',
        '*device_info* : ',
        '*event* : Timeout & more',
        '*message* : 100 % = "1+1"',
        '€',
        '*empty* : ',
        '*isFatal* : false',
        '*circle* : ',
        '*otp* : ********',
        '*data* : {"data":{"token":"********","name":"Ada","live":"{\\"new_password\\":\\"********\\",\\"id\\":5}"}}',
        '',
      ].join('\n'),
      channel: '#app_error_alerts',
      username: 'bot',
      icon_emoji: ':bim:',
    },
  ])
})

test('any answer from the team chat counts as delivered', async () => {
  await Slack.post({ event: 'Lost' })
  // A retry would wait on a timer, so all timers must run before the count proves anything.
  await vi.runAllTimersAsync()
  expect(send).toHaveBeenCalledTimes(1)
})

test('without an answer a report is sent six times in all, after longer and longer pauses', async () => {
  // The fake clock also drives `Date`, so the times come out as exact seconds.
  const start = Date.now()
  const times: number[] = []
  send.mockImplementation(async () => {
    times.push((Date.now() - start) / 1000)
    throw new TypeError('Failed to fetch')
  })
  await Slack.post({ event: 'Lost' })
  await vi.runAllTimersAsync()
  // The pauses are 5, 10, 15, 20 and 25 seconds, which add up to these times.
  expect(times).toEqual([0, 5, 15, 30, 50, 75])
})

test('a report waits for a connection, and names the screen that is open when it is sent', async () => {
  online.mockReturnValue(false)
  await Slack.post({ event: 'Lost' })
  // The attempts at 0 and 5 seconds find no connection. The next one is due at 15, so the changes
  // below come just in time for it.
  await vi.advanceTimersByTimeAsync(14_000)
  expect(send).not.toHaveBeenCalled()

  online.mockReturnValue(true)
  route.mockReturnValue({ key: 'k', name: 'OnTrip' })
  appName.mockReturnValue('City Driver')
  await vi.runAllTimersAsync()
  expect(reports()).toHaveLength(1)
  // The name already contains "Driver", so " - Driver" is not added. The `s` flag lets the pattern
  // run across the lines in between.
  expect(reports()[0].text).toMatch(/^\*:bim:\* : \*City Driver App Error\*\n.*"screen":"OnTrip"/s)
})
