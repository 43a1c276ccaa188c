/*
 * Tries the checks on e-mail addresses, phone numbers, passwords and names with input on both
 * sides of their limits. The tables use the edition's own settings; the tests for a looser edition
 * replace getters of EditionConfig.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { validateEmail, validateMobileNumber, validatePassword, validateSpecialChars } from './validators'

// Without this, specialCharValidation could stay false after the password tests, and names such as
// O'Neil would pass in the table below.
afterEach(() => {
  vi.restoreAllMocks()
})

// The last part of a domain needs at least two letters, so 'example.c' fails. Nothing is trimmed,
// so a blank at the end fails too.
test.each([
  ['driver@example.com', true],
  ['First.Last+tag@Mail.Example.CO', true],
  ['"any thing"@example.com', true],
  ['driver@[10.0.0.255]', true],
  ['driver@example', false],
  ['driver@example.c', false],
  ['driver@exa_mple.com', false],
  ['first..last@example.com', false],
  ['.first@example.com', false],
  ['first last@example.com', false],
  ['driver@example.com ', false],
  ['', false],
  [undefined, false],
])('the e-mail address "%s": %s', (value, valid) => {
  expect(validateEmail(value)).toBe(valid)
})

// Lengths of 7 and 15 digits are still valid. Two leading zeros pass, three do not.
test.each([
  ['1234567', true],
  ['123456789012345', true],
  ['00123456', true],
  ['0001234', false],
  ['123456', false],
  ['1234567890123456', false],
  ['12345.78', false],
  ['+1234567', false],
  ['', false],
  [undefined, false],
])('the mobile number "%s": %s', (text, valid) => {
  expect(validateMobileNumber(text)).toBe(valid)
})

describe('passwords', () => {
  // 8 and 15 characters pass, 7 and 16 fail. 'abcdefg-' is long enough and fails for its hyphen
  // alone.
  test.each([
    ['abcdefgh', true],
    ['Abcdefgh1234!@#', true],
    ['abcdefg', false],
    ['abcdefgh12345678', false],
    ['abcd efgh', false],
    [' abcdefgh', false],
    ['abcdefgé', false],
    ['abcdefg-', false],
  ])('"%s": %s', (text, valid) => {
    expect(validatePassword(text)).toBe(valid)
  })

  test('an edition may allow any characters; blanks at the ends do not count towards the length', () => {
    vi.spyOn(EditionConfig, 'specialCharValidation', 'get').mockReturnValue(false)
    vi.spyOn(EditionConfig, 'passwordMinLength', 'get').mockReturnValue(4)
    vi.spyOn(EditionConfig, 'passwordMaxLength', 'get').mockReturnValue(4)
    // Trimmed, 'a é-' has exactly 4 characters, the blank inside included; untrimmed it would have
    // 8 and fail.
    expect(validatePassword('  a é-  ')).toBe(true)
    expect(validatePassword('  ab  ')).toBe(false)
  })
})

describe('names of account holders', () => {
  test.each([
    ['Ana Maria 2', true],
    ['ana_maria', true],
    ['ana_2', false],
    ['2_ana', false],
    ["O'Neil", false],
    ['', false],
    ["O'Neil\nAna", true],
  ])('%j: %s', (text, valid) => {
    expect(validateSpecialChars(text)).toBe(valid)
  })

  test('an edition may allow any characters', () => {
    vi.spyOn(EditionConfig, 'specialCharValidation', 'get').mockReturnValue(false)
    expect(validateSpecialChars("O'Neil")).toBe(true)
  })
})
