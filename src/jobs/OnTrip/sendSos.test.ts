/*
 * Follows an SOS alarm from the press until the server has answered it, by way of the requests
 * sent and the messages the driver reads. `sendSos` puts the alarm into the session and tries to
 * post it, and `sendWaitingAlarm` takes up one that is still there. The alarm leaves the session
 * once it is answered or its driver is cleared. The sending code also keeps state of its own
 * between calls, so each test has to leave no alarm behind.
 */
import { Linking } from 'react-native'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Service } from '#/config/codes/services'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { clearDriver, clearSession } from '#/core/store/leaving'
import { setSessionField, store } from '#/core/store/store'
import { getAddressFromLatLng, getLatestLocation } from '#/live/location/LocationService'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { setOnline } from '#/testing/setOnline'
import { shortenWait } from '#/testing/shortWait'
import { showErrorToast, showToast, showWarningToast } from '#/ui/dialogs/toasts'
import { sendSos, sendWaitingAlarm } from './sendSos'

// With `spy` the real functions still run and their calls are recorded.
vi.mock('#/ui/dialogs/toasts', { spy: true })
vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })
// Each test decides whether a fresh position arrives. Where it is rejected, no second alert with
// an address follows, so the requests counted are those of the alarm itself.
vi.mock('#/live/location/LocationService', () => ({
  getAddressFromLatLng: vi.fn(),
  getLatestLocation: vi.fn(),
}))

const edition: { callOnSOS?: boolean; sosPhoneNumber?: string } = EditionConfig
const alert = { user_id: 7, trip_id: 51, user_type: 'D', trip_type: '1' }

beforeEach(() => {
  vi.clearAllMocks()
  store.dispatch(setSessionField('user', { id: 7 }))
  // Without a company the alert carries no tracking link, so its comment is the bare address.
  store.dispatch(setSessionField('company', undefined))
  store.dispatch(setSessionField('current_location', { region: { latitude: 1, longitude: 2 } }))
})
afterEach(() => {
  vi.restoreAllMocks()
  // Tries that are still pending compare their alarm with the one in the session. Once that is
  // gone they stop, and cannot send anything into the next test.
  store.dispatch(setSessionField('alarm', undefined))
  Object.assign(edition, { callOnSOS: false, sosPhoneNumber: '' })
})

// The first alert uses the stored position, 1,2, and does not wait. The second goes out only
// because the address found differs from those figures.
test('sends the place where the driver was last seen at once, then his address', async () => {
  const { sent } = answerByPath({ 'alert/sos': {} })
  vi.mocked(getLatestLocation).mockResolvedValue({ latitude: 30, longitude: -40 } as never)
  vi.mocked(getAddressFromLatLng).mockResolvedValue('Pier 4')
  await sendSos(51, 1)
  await expect
    .poll(() => sent('alert/sos'))
    .toEqual([
      { ...alert, comment: '1,2', latitude: '1', longitude: '2', address: '1,2' },
      { ...alert, comment: 'Pier 4', latitude: '30', longitude: '-40', address: 'Pier 4' },
    ])
})

// The type goes out as text for service 2 but as a number for 8 and 9. Cargo, type 9, gets no
// tracking link, although the company is set.
test.each<[Service, unknown, RegExp]>([
  [2, '2', /^Pier 4\. You can track me .*\/tracing\/2\/51 $/],
  [8, 8, /^Pier 4\. You can track me .*\/tracing\/8\/51 $/],
  [9, 9, /^Pier 4$/],
])('an alert on a job of type %d names it as %j and says %s', async (tripType, trip_type, comment) => {
  store.dispatch(setSessionField('company', { company_id: 900, company_domain: 'taxi.example' }))
  const { sent } = answerByPath({ 'alert/sos': {} })
  vi.mocked(getLatestLocation).mockResolvedValue({ latitude: 30, longitude: -40 } as never)
  vi.mocked(getAddressFromLatLng).mockResolvedValue('Pier 4')
  await sendSos(51, tripType)
  await expect
    .poll(() => sent('alert/sos'))
    .toMatchObject([{ trip_type }, { trip_type, comment: expect.stringMatching(comment) }])
})

// Neither promise ever settles, so anything that waited for one of them would hang here. With no
// stored position either, the coordinates are empty and the address reads "not found". The call
// follows 500 ms after the press.
test('neither the alert nor the call waits for a position, or for the server', async () => {
  Object.assign(edition, { callOnSOS: true, sosPhoneNumber: '112' })
  const openURL = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined)
  const { sent } = answerByPath({ 'alert/sos': () => new Promise(() => {}) })
  vi.mocked(getLatestLocation).mockReturnValue(new Promise(() => {}))
  store.dispatch(setSessionField('current_location', undefined))
  sendSos(51, 1)
  await expect
    .poll(() => sent('alert/sos'))
    .toEqual([{ ...alert, comment: 'not found', latitude: '', longitude: '', address: 'not found' }])
  await expect.poll(() => openURL.mock.lastCall).toEqual(['tel:112'])
})

const place = (latitude: number) => ({ region: { latitude, longitude: 2 } })
const late = expect.stringMatching(/^1,2\. SOS was pressed at .+/)

/** What may keep an alarm from the server, and what ends that. */
test.each<[string, () => Promise<unknown>, (() => void)?]>([
  ['there is no network', lost, () => setOnline(true)],
  ['no reply comes', lost],
  ['the server has broken down', async () => new Response('', { status: 500 })],
  ['the server is under maintenance', async () => ({ ...refused(-1), under_maintainance: 'Y' })],
])('if %s, the alarm waits, and later tells when the driver pressed SOS', async (_, fail, mend) => {
  // These are the pauses after a failed try and during maintenance. At full length the polls below
  // would give up before the second try.
  shortenWait(5000, 60_000)
  if (mend) setOnline(false)
  let tries = 0
  // Only the first request fails, and only if the phone is online. Offline no request leaves at
  // all, so one is sent in the end instead of two.
  const answer = vi.fn(async () => (++tries === 1 && !mend ? fail() : {}))
  const { sent } = answerByPath({ 'alert/sos': answer as never })
  vi.mocked(getLatestLocation).mockRejectedValue(new Error('No position'))
  sendSos(51, 1)
  // The driver moves on.
  store.dispatch(setSessionField('current_location', place(5)))
  // Later tries call `delay` again, but the driver is warned once for each alarm.
  await expect
    .poll(() => vi.mocked(showWarningToast).mock.calls)
    .toEqual([[expect.stringContaining('waits')]])
  mend?.()
  await expect
    .poll(() => vi.mocked(sendNotification).mock.calls)
    .toMatchObject([[{ message: expect.stringMatching(/^Alarm sent\. You pressed SOS at .+/) }]])
  expect(sent('alert/sos')).toHaveLength(mend ? 1 : 2)
  // The alarm keeps the place of the press, latitude 1, although the driver is at 5 by now. The
  // time of the press is added because the alarm was delayed.
  expect(sent('alert/sos').at(-1)).toMatchObject({ latitude: '1', comment: late })
  expect(store.getState().session.alarm).toBeUndefined()
  expect(showToast).not.toHaveBeenCalled()
})

test('while the server hangs the driver reads soon that his alarm is on its way, and later that it waits', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // Real timers come back even if an expectation fails, as `afterEach` does not restore them.
  onTestFinished(() => void vi.useRealTimers())
  answerByPath({ 'alert/sos': () => new Promise(() => {}) })
  vi.mocked(getLatestLocation).mockRejectedValue(new Error('No position'))
  sendSos(51, 1)
  vi.advanceTimersByTime(2000)
  expect(showToast).toHaveBeenCalledExactlyOnceWith('Your alarm is on its way.')
  expect(showWarningToast).not.toHaveBeenCalled()
  // Together with the 2000 ms above this reaches 15,000 ms, the `PATIENCE` after which an
  // unanswered try counts as delayed.
  vi.advanceTimersByTime(13_000)
  expect(showWarningToast).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('waits'))
})

// Only an explicit `false` changes the text. While it is unknown whether there are contacts, the
// driver reads the same as if there were.
test.each([
  [undefined, 'Notification sent to Emergency contact.'],
  [true, 'Notification sent to Emergency contact.'],
  [false, 'Your alarm has been sent.'],
])('with `hasContacts` %s the driver reads "%s"', async (hasContacts, text) => {
  answerByPath({ 'alert/sos': {} })
  vi.mocked(getLatestLocation).mockRejectedValue(new Error('No position'))
  store.dispatch(setSessionField('hasContacts', hasContacts))
  sendSos(51, 1)
  await expect.poll(() => vi.mocked(showToast).mock.calls).toEqual([[text]])
})

// A reply with an error code is final unless it reports maintenance. It clears the alarm, so
// `sendWaitingAlarm` finds nothing to send.
test('an alarm that the server refuses is not sent again, and the driver reads why', async () => {
  const { sent } = answerByPath({ 'alert/sos': refused(77, 'No such trip') })
  vi.mocked(getLatestLocation).mockRejectedValue(new Error('No position'))
  sendSos(51, 1)
  await expect
    .poll(() => vi.mocked(showErrorToast).mock.calls)
    .toEqual([['Your alarm was refused: No such trip']])
  sendWaitingAlarm()
  expect(sent('alert/sos')).toHaveLength(1)
})

test('of two alarms without a network only the later one is sent, even by a new page', async () => {
  const { sent } = answerByPath({ 'alert/sos': {} })
  vi.mocked(getLatestLocation).mockResolvedValue({ latitude: 30, longitude: -40 } as never)
  vi.mocked(getAddressFromLatLng).mockResolvedValue('Pier 4')
  setOnline(false)
  sendSos(51, 1)
  store.dispatch(setSessionField('current_location', place(5)))
  // The second press stops the wait of the first and takes its place in the session, so only
  // latitude 5 is sent.
  sendSos(51, 1)
  // A page that reads the alarm from the phone gets another object than the one that was written.
  store.dispatch(setSessionField('alarm', structuredClone(store.getState().session.alarm)))
  // Alarms are compared by identity, so the copy has to be taken up afresh: the wait for the old
  // object would end without sending.
  sendWaitingAlarm()
  setOnline(true)
  // Once the alarm has got through, another alert tells where the driver is by now.
  await expect.poll(() => sent('alert/sos')).toMatchObject([{ latitude: '5' }, { address: 'Pier 4' }])
})

test('an alarm is only sent for the driver who raised it', async () => {
  const { sent } = answerByPath({ 'alert/sos': {} })
  vi.mocked(getLatestLocation).mockRejectedValue(new Error('No position'))
  setOnline(false)
  sendSos(51, 1)
  clearSession()
  setOnline(true)
  store.dispatch(setSessionField('user', { id: 7 }))
  // The alarm has outlived `clearSession`, and goes out now that its driver is back.
  sendWaitingAlarm()
  await expect.poll(() => sent('alert/sos')).toMatchObject([{ user_id: 7 }])

  setOnline(false)
  sendSos(51, 1)
  // Unlike `clearSession`, this removes the alarm too. Driver 8 therefore sends nothing, and the
  // single request is still that of the first half.
  clearDriver()
  store.dispatch(setSessionField('user', { id: 8 }))
  setOnline(true)
  sendWaitingAlarm()
  expect(store.getState().session.alarm).toBeUndefined()
  expect(sent('alert/sos')).toHaveLength(1)
})
