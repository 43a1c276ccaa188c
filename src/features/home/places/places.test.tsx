/*
 * Drives the location picker, the saved places list and the destination screen on a real stack,
 * through their search field, their buttons and the handlers of a mocked map. Server replies are
 * set by path, and place lookups are stubbed or held back, so that a test decides in which order
 * answers arrive. What comes of it is read from the calls of `onSelect`, the open routes, the
 * requests sent and the session in the store. The `map` handlers and `onSelect` are shared by the
 * tests, and the screens must be mounted before a test pushes one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { Coordinates } from '#/base/geo'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { SavedPlacesList } from '#/features/home/SavedPlacesList/SavedPlacesList'
import { SelectLocation } from '#/features/home/SelectLocation/SelectLocation'
import { SetDestination } from '#/features/home/SetDestination/SetDestination'
import { AwsUtils } from '#/platform/AwsUtils'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { button, toast } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { signIn } from '#/testing/session'

type MapHandlers = { onRegionChange?(): void; onRegionChangeComplete?(region: Coordinates): void }

/**
 * Vitest moves `vi.mock` above the imports, so the object its factory fills must be hoisted too.
 * Each render writes into this same object, so a test that reads it gets the latest handlers.
 */
const map = vi.hoisted((): MapHandlers => ({}))

// The map is replaced by its handlers, with which the test moves it.
vi.mock('#/ui/MyMap/MyMap', () => ({ MyMap: (props: MapHandlers) => void Object.assign(map, props) }))

const field = page.getByRole('textbox', { name: 'Search here' })
const onSelect = vi.fn()

/**
 * The list travels as JSON text inside the answer. The address differs from the name by its
 * ending, so a test can tell which of the two was used: "Museum 1" or "Museum".
 */
const found = (name: string) => ({
  places: JSON.stringify([
    { place_id: name, primary_text: name, full_text: `${name} 1`, latitude: 3, longitude: 4 },
  ]),
})

/**
 * The first place has its position as text, though `onSelect` must get numbers. The second has no
 * address.
 */
const saved = [
  { id: 8, type: 1, address: 'Elm Street', latitude: '1.5', longitude: '2.5' },
  { id: -1, type: 2, address: '', latitude: 0, longitude: 0 },
]

/**
 * Returns only when the saved place is visible, so the list has loaded before the test goes on.
 */
async function openPicker() {
  const server = answerByPath({ 'passenger/locations': { location: saved } })
  NavigationService.push('SelectLocation', { onSelect })
  await expect.element(button('Other Elm Street')).toBeVisible()
  return server
}

/**
 * One whole move of the map: it starts, then comes to rest. The longitude is fixed, so the
 * latitude alone tells the positions apart.
 */
function restAt(latitude: number): void {
  map.onRegionChange?.()
  map.onRegionChangeComplete?.({ latitude, longitude: 2 })
}

beforeEach(async () => {
  // This position is the bias that the searches below must carry.
  signIn({ current_location: { region: { latitude: 1, longitude: 2 } } })
  onSelect.mockClear()
  await mountStack({ SelectLocation, SavedPlacesList, SetDestination })
})

afterEach(() => {
  vi.useRealTimers()
  // The config object is shared. With 0 every text is searched again.
  Object.assign(EditionConfig, { placeApiCharCount: 0 })
  vi.restoreAllMocks()
})

test('the slow answer to an earlier search does not replace a later one', async () => {
  const searches = heldAnswers<{ places: string }>()
  const getPlaces = vi.spyOn(AwsUtils, 'getPlaces').mockImplementation(searches.ask)
  await openPicker()
  await field.fill('Mu')
  await field.fill('Mus')
  // The answers come in reverse order. The later search is shown first, so the answer to the
  // earlier one is out of date when it arrives.
  await searches.give(1, found('Museum'))
  await searches.give(0, found('Mud Lane'))

  expect(getPlaces.mock.calls.map(call => call.slice(0, 3))).toEqual([
    [1, 2, 'Mu'],
    [1, 2, 'Mus'],
  ])
  await button(/^Museum/).click()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(onSelect.mock.calls).toEqual([
    [{ region: { latitude: 3, longitude: 4 }, address: 'Museum 1', name: 'Museum' }],
  ])
})

test('an edition may search only at every third character, and when the driver pauses', async () => {
  Object.assign(EditionConfig, { placeApiCharCount: 3 })
  const getPlaces = vi.spyOn(AwsUtils, 'getPlaces').mockResolvedValue({})
  await openPicker()
  const searched = () => getPlaces.mock.calls.map(call => call[2])
  // With a real clock a slow machine would pause after each character.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // With a step of 3, "Mus" (3) and "Museum" (6) are searched for their length. "Mu" and "Muse"
  // only start the pause, which the next character cancels. "Airport" (7) also waits for the
  // pause, but nothing follows it.
  for (const text of ['Mu', 'Mus', 'Muse', 'Museum', 'Airport']) await field.fill(text)
  // Longer than both the delay before a search (300) and the pause (800), so each timer still
  // pending fires.
  vi.advanceTimersByTime(1000)
  expect(searched()).toEqual(['Mus', 'Museum', 'Airport'])
})

test('an address is ignored if the map has moved on, or was closed, since it was asked for', async () => {
  const addresses = heldAnswers<{ address: string }>()
  vi.spyOn(AwsUtils, 'getAddress').mockImplementation(addresses.ask)
  await openPicker()
  await button('Pin On Map').click()
  // Each rest of the map asks for one address, and `give` counts these questions from 0: latitude
  // 5 is question 0, 6 is 1, 7 is 2 and 8 is 3.
  restAt(5)
  await button('Back').click()
  await addresses.give(0, { address: 'Left behind' })
  await expect.element(field).toHaveValue('')

  await button('Pin On Map').click()
  restAt(6)
  // The map starts to move but does not come to rest, so no new question is asked, yet the one for
  // latitude 6 is out of date.
  map.onRegionChange?.()
  await addresses.give(1, { address: 'Moved on' })
  await expect.element(button('DONE')).not.toBeInTheDocument()

  restAt(7)
  restAt(8)
  // The last question is answered first. The late answer for latitude 7 must not replace it, or
  // the address would not belong to the latitude 8 that is handed over.
  await addresses.give(3, { address: 'Under the pin' })
  await addresses.give(2, { address: 'Overtaken' })
  await expect.element(field).toHaveValue('Under the pin')
  await button('DONE').click()
  expect(onSelect.mock.calls).toEqual([[{ region: { latitude: 8, longitude: 2 }, address: 'Under the pin' }]])
})

test('after an empty slot was filled, a saved place still returns to the screen that wanted one', async () => {
  vi.spyOn(AwsUtils, 'getPlaces').mockResolvedValue(found('Museum'))
  const server = await openPicker()
  await button('Saved Places').click()
  // The pattern needs the whole name, so it misses the filled "Other Elm Street".
  await button(/^Other$/).click()
  await field.fill('Mus')
  await button(/^Museum/).click()
  // The list is loaded from the same path. `filter(Boolean)` leaves only requests with a body,
  // which are those that save a place.
  await expect
    .poll(() => server.sent('passenger/locations').filter(Boolean))
    .toEqual([{ user_id: '7', type: 3, location: 'Museum 1', latitude: 3, longitude: 4 }])

  await button('Other Elm Street').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(onSelect.mock.calls).toMatchObject([
    [{ region: { latitude: 1.5, longitude: 2.5 }, address: 'Elm Street' }],
  ])
})

test('a place can be added even if the server refuses the list', async () => {
  vi.spyOn(AwsUtils, 'getPlaces').mockResolvedValue(found('Museum'))
  const server = answerByPath({ 'passenger/locations': refused(4001) })
  NavigationService.push('SavedPlacesList')
  await expect.element(button('RETRY')).toBeVisible()
  await button('+Add new address').click()
  await field.fill('Mus')
  await button(/^Museum/).click()
  // The refusal holds for this path as a whole, so the test checks that the place is sent, not
  // that it is saved.
  await expect.poll(() => server.sent('passenger/locations').filter(Boolean)).toHaveLength(1)
})

/**
 * `known` answers the question for the driver's present destination, `reply` the request that sets
 * a new one. The result is a function, so the caller reads the requests at the time of its check.
 */
async function confirmDestination(known: object, reply: object) {
  vi.spyOn(AwsUtils, 'getPlaces').mockResolvedValue(found('Museum'))
  const server = answerByPath({ 'destination/7': known, destination: reply })
  NavigationService.push('SetDestination')
  // The screen must know the present state, and its dialog must be gone, before the test types.
  await expect.poll(() => server.asked('destination/7')).toHaveLength(1)
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await field.fill('Mus')
  await button(/^Museum/).click()
  await button('DONE').click()
  return () => server.sent('destination').filter(Boolean)
}

test('a destination is kept once the server has it, and its screen closes even beneath a request', async () => {
  const reply = heldAnswers<object>()
  const sent = await confirmDestination({ remaining: 2 }, reply.ask)
  // The request screen now covers the destination screen, whose reply is still held. Closing the
  // top screen instead of its own would take away the request.
  NavigationService.push('NewRequestScreen', { body: {} as never })
  await reply.give(0, { id: 4, date: '1', created_date: 'today' })

  const place = { latitude: 3, longitude: 4, location: 'Museum 1' }
  await expect.poll(openRoutes).toEqual(['Home', 'NewRequestScreen'])
  expect(sent()).toEqual([{ ...place, driver_id: 7, service_type: 1, date: expect.any(Number) }])
  expect(store.getState().session.set_destination).toEqual({
    ...place,
    id: 4,
    date: '1',
    created_date: 'today',
  })
})

test('a destination counts as set if the server has it, even if the reply was lost', async () => {
  const taken = {
    latitude: '3',
    longitude: '4',
    location: 'Museum 1',
    id: 4,
    date: '1',
    created_date: 'today',
  }
  // The first question, on opening, finds no destination. Each later one finds the place that the
  // server took although its reply was lost.
  const known = vi.fn().mockReturnValueOnce({ destination: null, remaining: 2 })
  known.mockReturnValue({ destination: taken, remaining: 1 })
  const sent = await confirmDestination(known, lost)
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(sent()).toHaveLength(1)
  // The server names the position as text, but the session keeps numbers.
  expect(store.getState().session.set_destination).toEqual({ ...taken, latitude: 3, longitude: 4 })
})

test('no destination is sent once the daily limit is reached', async () => {
  const sent = await confirmDestination({ remaining: 0 }, {})
  await expect.element(page.getByText('Your daily limit for set destination is exceeded')).toBeVisible()
  expect(sent()).toEqual([])
})

test('a refused destination is not kept', async () => {
  await confirmDestination({ remaining: 1 }, refused(9, 'Too far'))
  // The toast shows that the refusal has been handled, so the check of the store does not come too
  // early.
  await expect.element(toast).toHaveTextContent('Too far')
  expect(store.getState().session.set_destination).toBeUndefined()
})
