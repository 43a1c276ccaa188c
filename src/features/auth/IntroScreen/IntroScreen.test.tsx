/*
 * Checks what the first screen clears from the session of an earlier driver and how it offers to
 * resume an unfinished registration. The session is filled before mounting, because the clearing
 * and the first offer run in an effect on opening. The tests then answer the dialog and compare
 * the open routes and the store.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { BuildSettings } from '#/base/BuildSettings'
import { setSessionField, store } from '#/core/store/store'
import { changeEdition } from '#/testing/changeEdition'
import { button } from '#/testing/controls'
import { Elsewhere, mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { startSession } from '#/testing/session'
import { IntroScreen } from './IntroScreen'

const registrationData = { screen: 'AddVehicle' } as const
const jo = { id: 7, first_name: 'Jo', last_name: 'Reed', dial_code: '+1', phone_number: '2025550177' }
/**
 * The user has an id but there is no registrationData, so nothing protects him from being cleared.
 */
const left = { user: { id: 7 }, company: { company_id: 5 }, is_in_queue: true }

const open = () =>
  mountStack({ IntroScreen, AddVehicle: Elsewhere, RegisterBasicDetails: Elsewhere }, [
    { name: 'IntroScreen' },
  ])

afterEach(() => void vi.restoreAllMocks())

// Company 11 keeps both records, while 900 loses both. The place in the queue is given up in
// either case.
test.each([
  ['900', {}, {}],
  ['11', left.user, left.company],
])('company %s keeps the user %o and the company %o of the last driver', async (id, user, company) => {
  vi.spyOn(BuildSettings, 'COMPANY_ID', 'get').mockReturnValue(id)
  startSession(left)
  await open()
  expect(store.getState().session).toMatchObject({ is_in_queue: false })
  expect([store.getState().session.user, store.getState().session.company]).toEqual([user, company])
})

// This edition draws no pages at all, but useIntro still runs and asks.
test('an unfinished registration is offered also if the edition shows a picture in place of the pages', async () => {
  changeEdition({ introImage: true, dontShowIntro: true })
  startSession({ ...left, user: jo, token: 'Bearer 1', registrationData })
  await open()
  await expect.element(page.getByText('Pending Registration')).toBeVisible()
  // Of the ten digits 2025550177, six become asterisks and 0177 stays. The invisible marks around
  // the number keep its order in right-to-left text.
  await expect
    .element(page.getByText(/^Jo Reed, \u2066\+1 \*{6}0177\u2069\s+Your registration/))
    .toBeVisible()
  // The unfinished registration protects the user, but not the company.
  expect(store.getState().session).toMatchObject({ user: jo, company: {} })
  await button('Yes').click()
  await expect.poll(openRoutes).toEqual(['IntroScreen', 'AddVehicle'])
  // Somebody else may hold the phone by now: without a token the step asks for a code.
  expect(store.getState().session.token).toBe('')
})

test('a newcomer who does not want to go on with his registration is not asked again', async () => {
  startSession({ ...left, token: 'Bearer 1', registrationData })
  await open()
  await button('No').click()
  await expect
    .poll(() => store.getState().session)
    .toMatchObject({ user: {}, registrationData: {}, token: '' })
})

test.each([
  ['Yes', 'AddVehicle'],
  ['No', 'RegisterBasicDetails'],
])('after an unfinished registration REGISTER asks first: %s leads to %s', async (answer, screen) => {
  // The screen opens without a registration, so it asks nothing by itself. User and registration
  // are put in afterwards, which leaves REGISTER as the one that brings up the dialog.
  startSession({ ...left, token: 'Bearer 1' })
  await open()
  store.dispatch(setSessionField('user', left.user))
  store.dispatch(setSessionField('registrationData', registrationData))
  await button('REGISTER').click()
  await button(answer).click()
  await expect.poll(openRoutes).toEqual(['IntroScreen', screen])
})
