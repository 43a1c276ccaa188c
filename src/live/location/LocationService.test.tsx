/*
 * Runs the address and place lookups of LocationService against replaced map calls and a network
 * state that a test can switch. The map answers come from spies on AwsUtils, while the store and
 * the code that turns answers into results are the real ones. Tests start online, so one that
 * needs the phone offline calls connect(false) itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { setSessionField, store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { AwsUtils } from '#/platform/AwsUtils'
import * as reachability from '#/platform/reachability'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { getAddressFromLatLng, getPlaceLatLngFromGoogle, getPlacesFromGoogle } from './LocationService'

vi.mock(import('#/platform/reachability'), { spy: true })

const place = { latitude: 12.97, longitude: 77.59 }

const connect = (isConnected: boolean) =>
  vi
    .mocked(reachability.fetchReachability)
    .mockResolvedValue({ isConnected, isInternetReachable: isConnected, type: 'wifi' })

// Two tests end offline, so the network has to be set up again before the next one.
beforeEach(() => connect(true))
afterEach(() => vi.restoreAllMocks())

// With `whole` the answer is returned as it came, so an empty one stays {}; only the text form
// falls back to the coordinates.
test.each([
  ['an address', { address: '1 Main Street' }, '1 Main Street', { address: '1 Main Street' }],
  ['no address', {}, '12.97,77.59', {}],
])('what is shown of a place that has %s', async (_, answer, text, whole) => {
  vi.spyOn(AwsUtils, 'getAddress').mockResolvedValue(answer)
  expect(await getAddressFromLatLng(place)).toBe(text)
  expect(await getAddressFromLatLng(place, 1)).toEqual(whole)
})

test('if an address cannot be looked up, the coordinates are shown and the failure is logged once', async () => {
  vi.spyOn(AwsUtils, 'getAddress').mockRejectedValue(new Error('no answer'))
  const log = vi.spyOn(RemoteLogger, 'e').mockReturnValue()
  expect(await getAddressFromLatLng(place)).toBe('12.97,77.59')
  expect(log).toHaveBeenCalledExactlyOnceWith('Getting Address', {
    screen_name: undefined,
    errorMsg: 'Error: no answer',
  })
})

test('without a network there is no address, and the driver is told why', async () => {
  connect(false)
  await render(<Snackbar />)
  expect(await getAddressFromLatLng(place)).toBe('')
  await expect.element(page.getByText('Please check your internet connection.')).toBeVisible()
})

test('a search finds places, and their coordinates are looked up if it did not return them', async () => {
  store.dispatch(setSessionField('company', { company_id: 641 }))
  // Place a has both coordinates and is answered from them. Latitude 0 in b counts as not
  // returned, so only b leads to a detail request.
  const found = [
    { place_id: 'a', full_text: 'Station, Town', primary_text: 'Station', latitude: 1.5, longitude: 2.5 },
    { place_id: 'b', full_text: 'Port, Town', primary_text: 'Port', latitude: 0, longitude: 2.5 },
  ]
  const search = vi
    .spyOn(AwsUtils, 'getPlaces')
    .mockResolvedValue({ places: JSON.stringify(found), provider: 'maps' })
  const detail = vi.spyOn(AwsUtils, 'getPlaceDetail').mockResolvedValue(place)

  const places = await getPlacesFromGoogle('t', 1, 2)
  // The company's id is a number in the store but is passed on as text.
  expect(search).toHaveBeenCalledWith(1, 2, 't', '641')
  expect(places).toEqual(
    found.map(({ place_id, ...rest }) => ({ ...rest, placeId: place_id, provider: 'maps' })),
  )
  expect(await Promise.all(places.map(getPlaceLatLngFromGoogle))).toEqual([
    { latitude: 1.5, longitude: 2.5 },
    place,
  ])
  expect(detail).toHaveBeenCalledExactlyOnceWith('b', 'Port, Town', 'maps', '641')

  connect(false)
  // Without coordinates the lookup reaches the network check, which throws before a detail request
  // is made.
  const port = { placeId: 'b', full_text: '', primary_text: '' }
  await expect(getPlaceLatLngFromGoogle(port)).rejects.toThrow('Please check your internet connection.')
})

// An answer without `places` has to return before JSON.parse, which throws on undefined.
test('a search whose answer has no places finds nothing', async () => {
  vi.spyOn(AwsUtils, 'getPlaces').mockResolvedValue({})
  expect(await getPlacesFromGoogle('t', 1, 2)).toEqual([])
})
