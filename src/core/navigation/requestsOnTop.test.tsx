/*
 * Drives navigation through `NavigationService` while requests are open and compares the resulting
 * route names, listed from the bottom of the stack to the top. The cases cover ordinary screens,
 * requests that replace requests, reminders, and a stack that holds only a request. The last test
 * checks the dialogs that a covered screen has open.
 */
import { Modal, Text, TextInput } from 'react-native'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Elsewhere, mountStack } from '#/testing/mount'
import { closeRequest, openRoutes } from '#/testing/openRoutes'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { NavigationService } from './NavigationService'

const request = { name: 'FoodNewRequest', params: { body: { id: 3 } } } as const
const ring = () => NavigationService.push('FoodNewRequest', request.params)

// The third column lists the screens expected beneath the two requests, lowest first. For "closes
// all", Home and OnTrip give way to Splash, so the whole stack is Splash and then both requests.
test.each([
  ['opens', () => NavigationService.push('Chat'), ['Home', 'OnTrip', 'Chat']],
  ['returns', () => NavigationService.navigate('Home'), ['Home']],
  ['replaces itself', () => NavigationService.replace('Chat'), ['Home', 'Chat']],
  ['closes', () => NavigationService.goBack(), ['Home']],
  ['closes all', () => NavigationService.reset('Splash'), ['Splash']],
])('while requests show, a screen that %s does so beneath them', async (_, act, screens) => {
  await mountStack({}, [{ name: 'Home' }, { name: 'OnTrip' }])
  ring()
  ring()
  // Both requests have the same name and params, so only the key can prove that the top one is
  // still the same route.
  const top = NavigationService.getRoute()?.key ?? ''
  act()
  await expect.poll(openRoutes).toEqual([...screens, 'FoodNewRequest', 'FoodNewRequest'])
  expect(NavigationService.getRoute()?.key).toBe(top)
  expect(NavigationService.getScreen()?.name).toBe(screens.at(-1))
})

const Chat = () => <TextInput aria-label="Words" />

test('a request that replaces others closes no screen, so the driver keeps what he has typed there', async () => {
  await mountStack({ Chat }, [{ name: 'Home' }, { name: 'Chat' }])
  await page.getByLabelText('Words').fill('At the gate')
  ring()
  NavigationService.reset('NewRequestScreen', { body: { trip: { trip_id: 4 } } })
  await expect.poll(openRoutes).toEqual(['Home', 'Chat', 'NewRequestScreen'])
  closeRequest()
  await expect.poll(openRoutes).toEqual(['Home', 'Chat'])
  // The text exists only in the input itself, so it would be gone if Chat had been closed and
  // opened again.
  await expect.element(page.getByLabelText('Words')).toHaveValue('At the gate')
})

test('a reminder opens beneath the requests that already show, and no request closes it', async () => {
  await mountStack({ ParcelScheduleReminder: Elsewhere })
  const remind = () => NavigationService.push('ParcelScheduleReminder', { body: {} })
  remind()
  const first = NavigationService.getRoute()?.key
  remind()
  expect(NavigationService.getRoute()?.key).toBe(first)
  NavigationService.reset('NewRequestScreen', { body: { trip: { trip_id: 4 } } })
  // This third reminder goes in at the lowest request, directly above Home, because reminders
  // count as requests there. The first one therefore stays highest of the three and shows once the
  // request closes.
  remind()
  const reminders = Array(3).fill('ParcelScheduleReminder')
  await expect.poll(openRoutes).toEqual(['Home', ...reminders, 'NewRequestScreen'])
  closeRequest()
  await expect.poll(openRoutes).toEqual(['Home', ...reminders])
  expect(NavigationService.getRoute()?.key).toBe(first)
})

// With no screen to return to or replace, navigate and replace are turned into a push of Home onto
// an empty list; the request is then put back above it.
test.each([
  ['navigate', () => NavigationService.navigate('Home')],
  ['replace', () => NavigationService.replace('Home')],
  ['reset', () => NavigationService.reset('Home')],
])('%s also works if there is only a request and no screen beneath it', async (_, act) => {
  await mountStack({}, [request])
  act()
  await expect.poll(openRoutes).toEqual(['Home', 'FoodNewRequest'])
  NavigationService.closeRequests()
  await expect.poll(openRoutes).toEqual(['Home'])
})

const onRequestClose = vi.fn()
const OnTrip = () => (
  <Modal visible transparent aria-label="Toll" onRequestClose={onRequestClose}>
    <TextInput aria-label="Amount" />
  </Modal>
)
const FoodNewRequest = () => (
  <Modal visible transparent aria-label="Sure?">
    <Text>Are you sure?</Text>
  </Modal>
)

test('dialogs of a covered screen are hidden, keep what was typed, and do not get the back button', async () => {
  await mountStack({ OnTrip, FoodNewRequest }, [{ name: 'OnTrip' }])
  await page.getByLabelText('Amount').fill('4.5')
  AlertDialog.show({ message: 'End trip?', positiveButton: { title: 'YES' } })
  await expect.element(page.getByRole('button', { name: 'YES' })).toBeVisible()

  ring()
  await expect.element(page.getByText('Are you sure?')).toBeVisible()
  expect(page.getByRole('dialog').elements()).toHaveLength(1)
  await userEvent.keyboard('{Escape}')
  expect(onRequestClose).not.toHaveBeenCalled()

  closeRequest()
  await expect.element(page.getByRole('button', { name: 'YES' })).toBeVisible()
  // The alert must go first, so that the next Escape reaches the Toll dialog.
  AlertDialog.hide()
  await expect.element(page.getByLabelText('Amount')).toHaveValue('4.5')
  await userEvent.keyboard('{Escape}')
  expect(onRequestClose).toHaveBeenCalledTimes(1)
})
