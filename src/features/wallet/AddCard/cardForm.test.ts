/*
 * Checks the typing masks and the validation as plain functions, without drawing a form.
 */
import { expect, test } from 'vitest'
import { PAYMENT_GATEWAY_GREENPAY, PAYMENT_GATEWAY_PAY_GATE_VAULT } from '#/config/codes/paymentCodes'
import { fieldsOf, masks, validateCard } from './cardForm'

const YEAR = new Date().getFullYear()

// Each row is a keystroke: the text before, the text the input reports, and the text that must be
// shown. Going from "1" to "13" stays "1", since no month is 13.
test.each([
  ['', '0', '0'],
  ['0', '00', '0'],
  ['1', '13', '1'],
  ['12', '122', '12/2'],
  ['12/2', '12/', '12'],
  ['01/201', '01/2019', '01/201'],
  ['', `01${YEAR}`, `01/${YEAR}`],
  ['', '12/99', '12/2099'],
  ['', '١٢/٩٩', '12/2099'],
])('the date "%s", changed to "%s", reads "%s"', (before, typed, shown) =>
  expect(masks.expiry?.(typed, before)).toBe(shown),
)

const card = { cardHolder: 'Ada M', nickname: 'Daily', cardNumber: '4242', expiry: '12/2099', cvc: '123' }

// Several rows break two fields or sit one character short. "Adam" has 4 of the 5 characters
// needed, and its complaint wins over the empty number because the holder is checked first.
test.each([
  [{}, undefined],
  [{ cardHolder: 'Adam', cardNumber: '' }, 'err_valid_card_holder'],
  [{ cardNumber: '' }, 'err_valid_card_number'],
  [{ expiry: '12/209' }, 'err_valid_expiry_date'],
  [{ cvc: '12' }, 'err_valid_cvv'],
  [{ nickname: 'Mine' }, 'err_valid_nick_name'],
])('a card with %j gets the complaint %s', (change, complaint) =>
  expect(validateCard({ ...card, ...change }, fieldsOf(PAYMENT_GATEWAY_GREENPAY))).toBe(complaint),
)

test('a field that the form does not have is not checked', () => {
  const fields = fieldsOf(PAYMENT_GATEWAY_PAY_GATE_VAULT, true)
  expect(validateCard({ ...card, cardHolder: '', cvc: '', nickname: '' }, fields)).toBeUndefined()
})
