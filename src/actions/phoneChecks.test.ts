/*
 * Follows the counting and blocking of attempts from `authAttempts` through to the message the
 * driver reads, and then the check of a number's first digit. Attempts live in the store, so they
 * are emptied before each test, and a fake clock makes the remaining time exact to the
 * millisecond. Counting alone blocks nothing: a number is blocked only from the call of
 * `blockUser`, which returns the length of the block in milliseconds.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { setSessionField, store } from '#/core/store/store'
import {
  blockUser,
  getAuthAttept,
  getRemainingBlockTime,
  saveAuthAttempt,
  unblockUser,
} from '#/rules/authAttempts'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { checkFoMaxAttempts, checkForOtherPhoneValidations } from './phoneChecks'

const toast = vi.spyOn(Snackbar, 'show')
const shown = () => toast.mock.calls.map(([{ text }]) => text)

beforeEach(() => {
  vi.useFakeTimers()
  // Forgets the earlier messages, since the spy is made once for the whole file.
  toast.mockClear()
  store.dispatch(setSessionField('loginAttempts', []))
  store.dispatch(setSessionField('resendAttempts', undefined))
})
afterEach(() => {
  vi.useRealTimers()
})

test('the driver reads how long his number stays blocked, and can try again afterwards', () => {
  saveAuthAttempt('+1', '5550100', 5)
  expect(checkFoMaxAttempts('+1', '5550100')).toBe(false)
  expect(blockUser('+1', '5550100')).toBe(300_000)
  // Five were saved, and `blockUser` has counted one more.
  expect(getAuthAttept('+1', '5550100')).toBe(6)

  vi.advanceTimersByTime(1000)
  // 299,000 milliseconds are left, that is 299 seconds, or 04:59.
  expect(checkFoMaxAttempts('+1', '5550100')).toBe(true)
  vi.advanceTimersByTime(298_999)
  // One millisecond is left. It reads as 00:00, yet the number is still blocked, because any
  // remainder other than zero counts.
  expect(checkFoMaxAttempts('+1', '5550100')).toBe(true)
  expect(shown()).toEqual([
    'You have reached maximum attempts please try after 04:59',
    'You have reached maximum attempts please try after 00:00',
  ])

  // With this millisecond the full 300,000 are over. The entry is then removed from the list, not
  // just set to zero, so the driver starts counting from the beginning.
  vi.advanceTimersByTime(1)
  expect(checkFoMaxAttempts('+1', '5550100')).toBe(false)
  expect(getAuthAttept('+1', '5550100')).toBe(0)
  expect(store.getState().session.loginAttempts).toEqual([])
})

test('sign-ins and resent codes are counted separately, and each dial code too', () => {
  const company = getDefautDriverConfig()
  // Two minutes for resent codes make the 120,000 milliseconds below.
  const signup_config = { ...company.signup_config, resend_block_min: 2 }
  store.dispatch(setSessionField('company_config', { ...company, signup_config }))
  saveAuthAttempt('+1', '5550100', 1)
  saveAuthAttempt('+44', '5550100', 2)
  saveAuthAttempt('+1', '5550100', 3, true)
  // Replaces the 1 saved first for the same number, so the sign-in list holds two entries: 4 for
  // +1 and 2 for +44. The 3 for resent codes is kept in a list of its own.
  saveAuthAttempt('+1', '5550100', 4)
  expect(blockUser('+1', '5550100', true)).toBe(120_000)

  expect(store.getState().session.loginAttempts).toHaveLength(2)
  expect(getAuthAttept('+1', '5550100')).toBe(4)
  expect(getAuthAttept('+44', '5550100')).toBe(2)
  expect(checkFoMaxAttempts('+1', '5550100')).toBe(false)
  expect(checkFoMaxAttempts('+1', '5550100', true)).toBe(true)
  // Just one message, because the sign-in check before it found no block.
  expect(shown()).toEqual(['You have reached maximum resend attempts please try after 02:00'])

  // Lifting one block must leave the other count alone.
  unblockUser('+1', '5550100', true)
  expect(getRemainingBlockTime('+1', '5550100', true)).toBe(0)
  expect(getAuthAttept('+1', '5550100')).toBe(4)
})

// Saving a lower count overwrites the number of attempts but must keep the end of the block that
// is already set.
test('another attempt does not make the block longer', () => {
  saveAuthAttempt('+1', '5550100', 5)
  blockUser('+1', '5550100')
  saveAuthAttempt('+1', '5550100', 1)
  expect(getRemainingBlockTime('+1', '5550100')).toBe(300_000)
})

// Without a configuration the block lasts 0 milliseconds. The next check finds nothing remaining,
// lets the driver go on and clears his 4 attempts.
test('if the company sets no time for the block, the number is free at the next check', () => {
  store.dispatch(setSessionField('company_config', undefined))
  saveAuthAttempt('+1', '5550100', 4, true)
  expect(blockUser('+1', '5550100', true)).toBe(0)
  expect(checkFoMaxAttempts('+1', '5550100', true)).toBe(false)
  expect(getAuthAttept('+1', '5550100', true)).toBe(0)
})

test('an edition may refuse numbers by their first digit', () => {
  const refused = vi
    .spyOn(EditionConfig, 'limit_first_char_mobile_number_array', 'get')
    .mockReturnValue(['0', '1'])
  // The list alone refuses nothing. The switch, turned on in the next line, has to be set too.
  expect(checkForOtherPhoneValidations('0')).toBe(false)
  const limited = vi.spyOn(EditionConfig, 'limit_first_char_mobile_number', 'get').mockReturnValue(true)
  expect(checkForOtherPhoneValidations('2')).toBe(false)
  expect(checkForOtherPhoneValidations('0')).toBe(true)
  // The message names the whole list, joined by a slash, and not just the digit that was typed.
  expect(shown()).toEqual(['Mobile number should not starts with 0/1'])
  refused.mockRestore()
  limited.mockRestore()
})
