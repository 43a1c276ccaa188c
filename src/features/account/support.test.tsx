/*
 * Checks the account's screens in a browser, with server replies given by path and the phone's
 * contacts mocked, while two tests call the contact functions directly. Replies, contacts and
 * edition are set before `openScreen`, because a screen may ask for its data as it opens. The
 * results are then read from what the driver sees, from the open routes and from the requests
 * sent.
 */
import { Linking } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import { readContacts } from '#/platform/contacts'
import { openScreen } from '#/testing/accountScreens'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { changeEdition } from '#/testing/changeEdition'
import { button, field, toast } from '#/testing/controls'
import { openRoutes } from '#/testing/openRoutes'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { callable, filterContacts, toPicked } from './ContactList/deviceContacts'

// Vitest lifts this above the imports, so the screens get the mock too. It returns no contacts by
// itself: a test that opens the picker supplies them.
vi.mock('#/platform/contacts', () => ({ readContacts: vi.fn() }))

// Puts back the real `Linking.openURL` after the test that spies on it.
afterEach(() => vi.restoreAllMocks())

/**
 * Called with a name alone, it gives an empty list of numbers, the case that `callable` must drop.
 */
const person = (givenName: string | undefined, ...phoneNumbers: string[]) => ({ givenName, phoneNumbers })

// The region supplies the country only if the number has none: the British 0 is dropped for 44,
// while +39 wins over US and keeps its Italian 0. Without a region, with too few digits or with no
// digits, nothing can be picked.
test.each([
  ['020 7946 0018', 'GB', { dial_code: 44, number: '2079460018' }],
  ['+39 06 6982 1234', 'US', { dial_code: 39, number: '0669821234' }],
  ['(202) 555-0143', undefined, undefined],
  ['12', 'US', undefined],
  ['home', 'US', undefined],
])('"%s" in %s is %j', (text, region, number) => {
  // For the rows without a number, `&&` passes `undefined` on as the expected result. The two
  // spaces after "Al" belong to the expected name.
  expect(toPicked(person('Al', text), region)).toEqual(number && { name: 'Al  ', ...number })
})

test('contacts with a number are sorted by character code, and found by name or stored number', () => {
  const all = callable([person('al', '1'), person('Zoe', '55 5'), person('Bob'), person(undefined, '3')])
  // Four go in and three come out, as Bob has no number. The nameless contact comes first, and "Z"
  // (90) precedes "a" (97).
  expect(all.map(({ givenName }) => givenName)).toEqual([undefined, 'Zoe', 'al'])
  // Case is ignored in names, but a number matches only as stored: "55 5" is found and "555" is
  // not. Searching "undefined" must not find the nameless contact.
  const found = ['ZO', '55 5', '555', 'undefined'].map(text => filterContacts(all, text).length)
  expect(found).toEqual([1, 1, 0, 0])
})

test('a contact is not sent if its number cannot be dialled or is stored already', async () => {
  vi.mocked(readContacts).mockResolvedValue([person('Bank', '12'), person('Mira', '(202) 555-0143')])
  // The stored dial code is the text "+1", whereas a picked one is a number, so the comparison has
  // to bridge the two forms.
  const contact_list = [
    { user_contact_id: 1, user_contact_dial_code: '+1', user_contact_phone_number: '2025550143' },
  ]
  const { sent } = answerByPath({ user_contacts: { contact_list } })
  await openScreen('EmergencyContacts')
  await button('+Add more contacts').click()
  await page.getByRole('radio', { name: /Bank/ }).click()
  await button('DONE').click()
  await expect.element(toast).toHaveTextContent('Please enter valid mobile number')
  // Clears the first message, so that the next check concerns Mira's alone.
  Snackbar.hide()
  await page.getByRole('radio', { name: /Mira/ }).click()
  await button('DONE').click()
  await expect.element(toast).toHaveTextContent('This contact is already selected')
  expect(openRoutes()).toEqual(['Home', 'EmergencyContacts'])
  // A request without a body is recorded as `undefined`. The single entry is the screen's own
  // read, so neither contact was sent.
  expect(sent('user_contacts')).toEqual([undefined])
})

test('a contact that is stored already is not sent, even if the list could not be loaded before', async () => {
  vi.mocked(readContacts).mockResolvedValue([person('Mira', '+1 202 555 0143')])
  const contact_list = [
    { user_contact_id: 1, user_contact_dial_code: '+1', user_contact_phone_number: '2025550143' },
  ]
  // Only the first read is lost; `shift` then yields `undefined`, and each later request gets the
  // list. The duplicate can thus be noticed only by reading again.
  const answers = [lost]
  const { sent } = answerByPath({ user_contacts: () => answers.shift() ?? { contact_list } })
  await openScreen('EmergencyContacts')
  await expect.element(button('RETRY')).toBeVisible()
  await button('+Add more contacts').click()
  await page.getByRole('radio', { name: /Mira/ }).click()
  await button('DONE').click()
  await expect.element(toast).toHaveTextContent('This contact is already selected')
  expect(sent('user_contacts').filter(Boolean)).toEqual([])
})

test('a contact can be added even if the server refuses the list', async () => {
  vi.mocked(readContacts).mockResolvedValue([person('Mira', '(202) 555-0143')])
  // The refusal also meets the addition itself, so the test shows that it is sent, not that it
  // succeeds.
  const { sent } = answerByPath({ user_contacts: refused(4001) })
  await openScreen('EmergencyContacts')
  await expect.element(button('RETRY')).toBeVisible()
  await button('+Add more contacts').click()
  await page.getByRole('radio', { name: /Mira/ }).click()
  await button('DONE').click()
  await expect.poll(() => sent('user_contacts').filter(Boolean)).toHaveLength(1)
})

test('without reasons the form replaces the list, and its success does not close a request that came meanwhile', async () => {
  // Runs while the report is being answered, so the new request already lies on top when the form
  // learns of its success.
  const issue = () => {
    navigationRef.navigate('NewRequestScreen')
    return {}
  }
  const { sent, asked } = answerByPath({ issue_reasons: { reasons_list: [] }, 'alert/issue': issue })
  await openScreen('HelpList', { trip_id: 31, trip_type: 9 })
  await field('MESSAGE').fill('Late')
  await button('SUBMIT').click()
  await expect.poll(openRoutes).toEqual(['Home', 'NewRequestScreen'])
  // Values in the query arrive as text, so `trip_type` 9 appears as '9', while the body below
  // keeps its numbers.
  expect(asked('issue_reasons')).toMatchObject([{ service_type: '9', user_type: '1' }])
  expect(sent('alert/issue')).toEqual([
    { user_id: 7, user_type: 'D', trip_id: 31, title: 'HELP', description: 'Late' },
  ])
})

test('the form replaces the empty list, not a request that lies on top of it', async () => {
  // Opens the request before the empty list is returned, so the replacement has to hit `HelpList`
  // underneath and not the topmost route.
  const issue_reasons = () => {
    navigationRef.navigate('NewRequestScreen')
    return { reasons_list: [] }
  }
  answerByPath({ issue_reasons })
  await openScreen('HelpList')
  await expect.poll(openRoutes).toEqual(['Home', 'HelpDetails', 'NewRequestScreen'])
})

test("the call on help dials the edition's number", async () => {
  const open = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined)
  changeEdition({ showCallOnHelp: true, helpNumber: '+12025550199' })
  answerByPath({ issue_reasons: { reasons_list: [{ issue_title: 'Fare' }] } })
  await openScreen('HelpList')
  await expect.element(button('Fare')).toBeVisible()
  await button('Call').click()
  await expect.poll(() => open).toHaveBeenCalledExactlyOnceWith('tel:+12025550199')
})

test('the notices, opened as the first screen, lead home by their arrow', async () => {
  answerByPath({ notification: { notifications: [] } })
  await openScreen('Notifications')
  // Leaves no route beneath the notices, so the arrow has nothing to go back to and must open Home
  // itself.
  NavigationService.reset('Notifications')
  await expect.poll(openRoutes).toEqual(['Notifications'])
  await button('Back').click()
  await expect
    .poll(() => NavigationService.getRoute())
    .toMatchObject({ name: 'Home', params: { screen: 'MainHome' } })
})

test('the settings offer no password where there is none, and nothing that needs a missing configuration', async () => {
  changeEdition({ loginWithOTPOnly: true })
  await openScreen('Settings', undefined, { company_config: undefined })
  // Waits until the rows are drawn; otherwise the check for absent buttons would pass on a screen
  // that is still empty.
  await expect.element(button('Emergency Contacts')).toBeVisible()
  expect(button(/Password|Language|Destination/).elements()).toEqual([])
})

test('terms without a text give an empty page, and the loading line ends', async () => {
  await openScreen('PromoWebView', { title: 'Rewards' })
  await expect.element(page.getByTitle('Rewards')).toBeVisible()
  await expect.element(page.getByRole('progressbar')).not.toBeInTheDocument()
})
