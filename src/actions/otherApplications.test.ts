/*
 * Checks what leaves the app when the driver dials, writes a message, navigates or shares a trip.
 * Calls to `window.open` are caught and never open a window, while the spies on `Snackbar.show`
 * and `Slack.post` show what the driver and the team are told. The spies last for the whole file
 * and are reset before each test. `phoneSwitches` plays the phone's installed applications and
 * must be put back afterwards, because it is shared.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Slack } from '#/net/reports/Slack'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { dialCall, openSmsApp } from './calls'
import { openGoogleMap, openNavigation, openWaze } from './navigationApps'
import { getLocateMeUrl, shareTrip } from './tripSharing'

const open = vi.spyOn(window, 'open')
const toast = vi.spyOn(Snackbar, 'show')
const report = vi.spyOn(Slack, 'post')

const opened = () => open.mock.calls.map(([address]) => address)
const said = () => toast.mock.calls.map(([{ text }]) => text)

const calls = { dialCall, openSmsApp }

const MAPS = 'com.google.android.apps.maps'
const WAZE = 'com.waze'

beforeEach(() => {
  vi.useFakeTimers()
  open.mockReset().mockReturnValue(null)
  toast.mockReset()
  report.mockReset().mockResolvedValue()
})
afterEach(() => {
  phoneSwitches.installedApps = undefined
  phoneSwitches.system = undefined
  vi.useRealTimers()
})

// Only the outer blanks are cut, so ` +1 555 0100 ` keeps those inside. For a text message the
// plus sign goes as well. An empty, null or undefined number opens nothing.
test.each([
  ['dialCall', ' +1 555 0100 ', 'tel:+1 555 0100'],
  ['dialCall', 5550100, 'tel:5550100'],
  ['dialCall', '', undefined],
  ['dialCall', undefined, undefined],
  ['openSmsApp', '+15550100', 'sms:15550100'],
  ['openSmsApp', null, undefined],
] as const)('%s of %j opens %s', async (name, number, address) => {
  calls[name](number)
  // Both functions return before the address is opened. Advancing by zero lets the pending
  // promises run.
  await vi.advanceTimersByTimeAsync(0)
  expect(opened()).toEqual(address ? [address] : [])
})

// One of the two applications is enough, and the question itself opens neither.
test.each([
  [[WAZE], true],
  [[MAPS], true],
  [[], false],
])('with %j installed there is a navigation application: %s', async (apps, answer) => {
  phoneSwitches.installedApps = apps
  expect(await openNavigation(30, -40)).toBe(answer)
  expect(open).not.toHaveBeenCalled()
})

// A coordinate may be a figure or a string, and both are written alike. An empty list joins to an
// empty string, so the whole `waypoints` parameter is left out.
test('Google Maps gets the waypoints', async () => {
  const stops = [
    { latitude: 30.1, longitude: '-40.1' },
    { latitude: 30.2, longitude: -40.2 },
  ]
  await openGoogleMap(30, '-40', true, stops)
  await openGoogleMap(30, '-40', true, [])
  const road = '/maps/dir/?api=1&destination=30,-40&travelmode=driving'
  // Cuts off scheme and host, so that only path and query are compared.
  expect(opened().map(address => String(address).replace(/^https:\/\/[^/]+/, ''))).toEqual([
    `${road}&waypoints=30.1,-40.1|30.2,-40.2`,
    road,
  ])
})

test('the driver is told if Waze does not open', async () => {
  const first = openWaze(30, -40)
  await vi.advanceTimersByTimeAsync(1000)
  // Losing the focus is the sign that another application has come to the front. The second
  // attempt gets no such event, and by 3 seconds it has failed.
  window.dispatchEvent(new Event('blur'))
  await first
  expect(opened()).toEqual(['waze://?ll=30,-40&navigate=yes'])
  expect(said()).toEqual([])

  const second = openWaze(30, -40)
  await vi.advanceTimersByTimeAsync(3000)
  await second
  expect(said()).toEqual(['Unable to open Waze'])
  // Once for both attempts together, so the successful one reported nothing.
  expect(report).toHaveBeenCalledExactlyOnceWith({
    event: 'Waze Not Opened',
    message: expect.stringContaining('waze://'),
  })
})

// Here the message comes from the check for the installed application, before any attempt to open
// it. That is why nothing is reported to Slack, unlike a failed opening.
test('an application that is not installed is not opened', async () => {
  phoneSwitches.installedApps = []
  await openWaze(30, -40)
  await openGoogleMap(30, -40)
  expect(said()).toEqual(['Unable to open Waze', 'Unable to open Google Maps'])
  expect(open).not.toHaveBeenCalled()
  expect(report).not.toHaveBeenCalled()
})

const session = { company: { company_domain: 'taxi.example' } }

test('the link to follow a trip is only there if the company has a page for it', () => {
  const text = getLocateMeUrl(session, 77, 8)
  // The address has the type before the id: trip 77 of type 8 gives `/8/77`. The blank at the end
  // belongs to the text.
  expect(text).toMatch(/^You can track me with this URL: https?:\/\/\S+\/tracing\/8\/77 $/)
  expect(getLocateMeUrl({ company: {} }, 77, 8)).toBeUndefined()
  const flag = vi.spyOn(EditionConfig, 'liveTraceUrlEnabled', 'get').mockReturnValue(false)
  expect(getLocateMeUrl(session, 77, 8)).toBeUndefined()
  flag.mockRestore()
})

test('the driver can share whom he drives, with a link to follow the trip', () => {
  const share = vi.fn(async (_data: ShareData) => {})
  // The stub inherits everything else from the real `navigator` and only gets its own `share`.
  vi.stubGlobal('navigator', Object.create(navigator, { share: { value: share } }))
  shareTrip({ session: {}, tripId: 77, tripType: 1, user: { first_name: 'Ann' } })
  shareTrip({ session, tripId: 77, tripType: 1, user: { first_name: 'Ann', last_name: 'Lee' } })
  // Nothing is awaited before this, so `shareTrip` has to reach `share` before it returns.
  vi.unstubAllGlobals()
  // Without a last name the blank after the first name remains, and without a company domain the
  // link is missing.
  expect(share.mock.calls.map(([{ title, text }]) => [title, text])).toEqual([
    ['Share your trip', 'Hey, I am riding with the rider Ann '],
    ['Share your trip', `Hey, I am riding with the rider Ann Lee. ${getLocateMeUrl(session, 77, 1)}`],
  ])
})
