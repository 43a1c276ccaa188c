/*
 * Checks that addresses are compared by their parsed parts, not as plain text, and that a form's
 * body reads back as its fields.
 */
import { expect, test } from 'vitest'
import { formOf, isAt } from './addresses'

const BACK = 'https://pay.example/return'

// An address that cannot be parsed matches nothing, so even two empty ones give false.
test.each([
  [BACK, BACK, true],
  [`${BACK}/?status=1`, BACK, true],
  [`https://gateway.example/pay?back=${BACK}`, BACK, false],
  ['https://pay.example.evil.example/', 'https://pay.example', false],
  ['https://pay.example:8443/return', BACK, false],
  ['http://pay.example/return', BACK, false],
  [BACK, '', false],
  [BACK, undefined, false],
  ['', '', false],
])('"%s" is at "%s": %s', (url, address, expected) => expect(isAt(url, address)).toBe(expected))

test('no value can end its field in the form, or add another field', () => {
  // Unescaped, the "&" would start a second field, `amount`, and the "+" would be read back as a
  // blank.
  const fields = { name: 'Ann & Co&amount=1', email: 'ann+taxi@example.com' }
  const read = new URLSearchParams(formOf({ ...fields, absent: undefined }))
  expect(Object.fromEntries(read)).toEqual({ ...fields, absent: '' })
})
