/*
 * Pins down the texts for status, payment and wallet codes, above all for codes that share a text
 * or have none.
 */
import { expect, test } from 'vitest'
import { getFoodStatus, getPaymentModeText, getTripStatus, getTripsValidation } from './tripTexts'
import { getWalletTransactionDesc } from './walletTexts'

test('whoever cancels a job, it reads as cancelled', () => {
  expect([6, 7, 12].map(getTripStatus)).toEqual(Array(3).fill('Cancelled'))
  expect([9, 10, 11].map(getFoodStatus)).toEqual(Array(3).fill('Cancelled'))
})

test('codes without a text of their own fall back', () => {
  expect([1, 4, 9, undefined].map(getTripStatus)).toEqual(Array(4).fill('Processing'))
  expect([1, 4, 6, 16].map(getFoodStatus)).toEqual(Array(4).fill('Processing'))
  // The codes come as strings here; the number 3 and a missing code must fall back too.
  expect(['1', '6', 3, undefined].map(getTripsValidation)).toEqual(Array(4).fill('E-Hailing'))
  expect([1, 4, undefined].map(getPaymentModeText)).toEqual(Array(3).fill('Cash'))
  expect(getWalletTransactionDesc(99, 'Correction')).toBe('Correction')
})

// Code 12 gives an empty text on purpose: unlike 99 above, it must not show the description passed
// in.
test('a reward for a referred driver has no description', () => {
  expect(getWalletTransactionDesc(12, 'Correction')).toBe('')
})
