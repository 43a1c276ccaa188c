/*
 * Drives the chat screen in a browser page: mounts it on a navigation stack, feeds it through the
 * store and receiveChatMessage, then checks the lines shown, the calls that reached sendMessage,
 * or the route left behind. The store outlives a single test, so most tests first call takeTrip
 * for a fresh job id and mount the screen after that. Session user 7 is the driver throughout.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Id } from '#/base/ids'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteName, RouteParams } from '#/core/navigation/RouteParams'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { sendMessage } from '#/live/channel/peerMessages'
import { receiveChatMessage } from '#/live/events/receiveChatMessage'
import { mountStack } from '#/testing/mount'
import { Chat } from './Chat'

// With spy the module keeps its real functions and records their calls; beforeEach then gives
// sendMessage a fixed answer.
vi.mock('#/live/channel/peerMessages', { spy: true })
vi.mock('#/live/notifications/PushNotificationHandler', () => ({
  sendNotification: vi.fn(),
  clearNotification: vi.fn(),
  clearNotifications: vi.fn(),
}))

/**
 * Puts the chat on top of another screen, or leaves it alone in the stack if first is 'Chat';
 * params are not used in that case. Waiting for the heading ensures that the screen is drawn
 * before a test acts.
 */
async function mount(params?: RouteParams['Chat'], first: RouteName = 'OnTrip') {
  await mountStack({ Chat }, [{ name: first }])
  if (first !== 'Chat') NavigationService.push('Chat', params)
  await expect.element(page.getByRole('heading', { name: 'Chat With Rider' })).toBeVisible()
}

/**
 * Never reset between tests: the first call of takeTrip yields 101, the next 102.
 */
let trips = 100

/** Each test has a job of its own, as the chats are never emptied. */
function takeTrip(user_id?: Id): number {
  trips += 1
  store.dispatch(setTripField('trip', { id: trips, user_id }))
  // Both records get the same id, but the rider's id goes into the first alone, where useJob looks
  // for it.
  store.dispatch(setTripField('currentTrip', { id: trips, status: 3, type: 1 }))
  return trips
}

const receive = (trip_id: Id, from_id: Id, message: string) =>
  receiveChatMessage({ message, from_id }, { eventName: 'ReceiveMessage', trip_id, body: {} })

/**
 * textContent joins the date, the text and the time without a gap, as in 'Tue, Mar 4I wear a
 * hatPassenger • 09:30 AM'. It is a function so that expect.poll can read the list again.
 */
const lines = () =>
  page
    .getByRole('log')
    .getByRole('listitem')
    .elements()
    .map(line => line.textContent)
const route = () => NavigationService.getRoute()?.name
const field = page.getByRole('textbox', { name: 'Type Here' })

beforeEach(() => {
  store.dispatch(setSessionField('user', { id: 7 }))
  vi.mocked(sendMessage).mockResolvedValue(true)
})
// Drops the recorded calls, so that a test counts only its own.
afterEach(() => vi.clearAllMocks())

test('shows the messages of its own job only, from its driver and its rider', async () => {
  const other = takeTrip(30)
  const id = takeTrip(21)
  // The job id arrives as text here and as a number further down; both must count as the same job.
  receive(String(id), 21, 'I wear a hat')
  receive(other, 30, 'Where are you?')
  await mount({ tripId: id, userId: '21' })
  await expect
    .poll(lines)
    .toEqual([expect.stringMatching(/^\w{3}, \w{3} \d+I wear a hatPassenger • \d\d:\d\d [AP]M$/)])

  receive(id, 21, 'And a scarf')
  // 666 is neither the driver (7) nor the rider (21), so this line must not appear. The scarf line
  // has no date before it, because the hat line has already opened the day.
  receive(id, 666, 'Pay me first')
  await expect
    .poll(lines)
    .toEqual([expect.stringContaining('I wear a hat'), expect.stringMatching(/^And a scarfPassenger/)])
})

test('a chat about another job than the running one shows its answers, too', async () => {
  const later = takeTrip()
  // Puts another job in hand. useJob then ignores the stored trip, and the rider ids come from the
  // params alone: 21 may write, 30 may not.
  takeTrip(30)
  await mount({ tripId: later, userId: 21 })
  receive(later, 30, 'Not my trip')
  receive(later, 21, 'See you tomorrow')
  await expect.poll(lines).toEqual([expect.stringContaining('See you tomorrow')])
})

test('sends the typed text without the blanks around it, and quick replies without touching that text', async () => {
  const tripId = takeTrip(21)
  await mount()
  // Only blanks: submit returns before it sends, so this click adds nothing to the four texts
  // expected below.
  await field.fill('   ')
  await page.getByRole('button', { name: 'Send' }).click()
  await field.fill(' Two minutes ')
  await page.getByRole('button', { name: 'OKAY' }).click()
  await page.getByRole('button', { name: "Hello, I'm here" }).click()
  await expect.element(field).toHaveValue(' Two minutes ')
  await page.getByRole('button', { name: 'Send' }).click()
  await expect.element(field).toHaveValue('')
  await field.fill('One minute')
  await userEvent.keyboard('{Enter}')
  await expect.element(field).toHaveValue('')

  const texts = ['OKAY', "Hello, I'm here", 'Two minutes', 'One minute']
  // to_id is the text '21' although the store holds the number 21, because useJob turns the ids
  // into strings.
  expect(vi.mocked(sendMessage).mock.calls).toEqual(texts.map(message => [{ to_id: '21', tripId, message }]))
  expect(lines()).toEqual(texts.map(text => expect.stringContaining(`${text}You • `)))
})

test('without a rider nothing is sent, and no message appears as if it were', async () => {
  // A trip without any ids leaves the list of riders empty, so send shows the toast and returns
  // before it keeps a line.
  store.dispatch(setTripField('trip', {}))
  await mount()
  await page.getByRole('button', { name: 'OKAY' }).click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Something went wrong')
  expect(lines()).toEqual([])
  expect(sendMessage).not.toHaveBeenCalled()
})

test('the driver is told when a message could not be sent', async () => {
  takeTrip(21)
  await mount()
  // Holds for one call; later ones get true again from beforeEach.
  vi.mocked(sendMessage).mockResolvedValueOnce(false)
  await page.getByRole('button', { name: 'OKAY' }).click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Please check your internet')
})

// With OnTrip beneath, the chat can go back; alone in the stack it cannot, and close resets to
// Splash.
test.each<[RouteName, RouteName]>([
  ['OnTrip', 'OnTrip'],
  ['Chat', 'Splash'],
])('if the application began with %s, the back button leads from the chat to %s', async (first, target) => {
  takeTrip(21)
  await mount(undefined, first)
  await userEvent.keyboard('{Escape}')
  await expect.poll(route).toBe(target)
})
