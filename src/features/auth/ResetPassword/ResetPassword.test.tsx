/*
 * Drives the password screen through the mounted sign-in navigation, with the server's answers
 * faked by path. The cases cover the refusals made on the phone, the trimming of blanks, an
 * edition with PINs, and a refusal by the server. Success is seen by the route list falling back
 * to the intro screen.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { answerByPath, refused } from '#/testing/answerByPath'
import { button, enter, field, toast } from '#/testing/controls'
import { openRoutes } from '#/testing/openRoutes'
import { startSession } from '#/testing/session'
import { mountSignIn } from '#/testing/signInScreens'

/**
 * Shared by the tests, so its calls are cleared before each one; otherwise the last test could see
 * a call from an earlier one.
 */
const onPasswordSet = vi.fn()

/**
 * Opens the screen on top of sign-in, so that going back after success leaves `IntroScreen` alone.
 */
async function open() {
  await mountSignIn()
  NavigationService.navigate('ResetPassword', {
    model: { dial_code: '+1', phone_no: '5550100', user_id: 7, onPasswordSet },
  })
}

beforeEach(() => {
  vi.clearAllMocks()
  startSession()
})
afterEach(() => vi.restoreAllMocks())

const rule = 'The password must be 8 to 15 characters long and must contain at least one special character'

// The rows follow the order of the checks: only blanks, 8 characters without a special one, 7 with
// one, a blank inside, which trimming leaves in place, a blank confirmation, and one that differs
// in its last character.
test.each([
  ['   ', '', 'New password', 'Please enter new password'],
  ['abcdefgh', 'abcdefgh', 'New password', rule],
  ['abcde#7', 'abcde#7', 'New password', rule],
  ['abcd efg#', 'abcd efg#', 'New password', rule],
  ['abcdefg#', '  ', 'Confirm password', 'Please enter confirm password'],
  ['abcdefg#', 'abcdefg!', 'Confirm password', "New password and confirm password doesn't match"],
])('"%s" with "%s" is refused', async (password, confirmation, wrong, text) => {
  const { sent } = answerByPath({ set_password: {} })
  await open()
  await field('New password').fill(password)
  await enter('Confirm password', confirmation)
  await expect.element(field(wrong)).toHaveAccessibleDescription(text)
  // A refusal on the phone must come before the request, so nothing may have been sent.
  expect(sent('set_password')).toEqual([])
})

test('blanks around a password are removed, and do not count for its length', async () => {
  const { sent } = answerByPath({ set_password: {} })
  await open()
  await field('New password').fill(' abcdefghijkl#')
  await enter('Confirm password', 'abcdefghijkl# ')
  // Waiting for the route is enough for the callback too, because `onPasswordSet` is called before
  // the screen goes back.
  await expect.poll(openRoutes).toEqual(['IntroScreen'])
  expect(onPasswordSet).toHaveBeenCalledExactlyOnceWith('abcdefghijkl#')
  expect(sent('set_password')).toEqual([{ user_id: 7, password: 'abcdefghijkl#' }])
})

test('where passwords are PINs, four digits will do', async () => {
  // The getters are replaced before the screen opens, because the field reads its maximum length
  // when it renders. `afterEach` puts them back.
  vi.spyOn(EditionConfig, 'specialCharValidation', 'get').mockReturnValue(false)
  vi.spyOn(EditionConfig, 'passwordMinLength', 'get').mockReturnValue(4)
  vi.spyOn(EditionConfig, 'passwordMaxLength', 'get').mockReturnValue(4)
  answerByPath({ set_password: {} })
  await open()
  await enter('New password', '123')
  await enter('Confirm password', '123')
  await expect
    .element(field('New password'))
    .toHaveAccessibleDescription('The password must be 4 to 4 characters long')
  // The same open form is corrected and submitted again, so an earlier refusal must not block a
  // valid entry.
  await field('New password').fill('1234')
  await enter('Confirm password', '1234')
  await expect.poll(openRoutes).toEqual(['IntroScreen'])
})

test('if the server refuses a password, the screen stays open with what was typed', async () => {
  answerByPath({ set_password: refused(77, 'Not now') })
  await open()
  await field('New password').fill('abcdefg#')
  await field('Confirm password').fill('abcdefg#')
  await button('RESET').click()
  await expect.element(toast).toHaveTextContent('Not now')
  await expect.element(field('New password')).toHaveValue('abcdefg#')
  expect(onPasswordSet).not.toHaveBeenCalled()
})
