/*
 * Checks the texts and pictures for codes of trips, orders, payments and wallet transactions. The
 * codes are plain numbers here, not the named constants, so a constant that changes its value can
 * make a test fail.
 */
import { expect, test, vi } from 'vitest'
import { BuildSettings } from '#/base/BuildSettings'
import { Images } from '#/config/look/Images'
import {
  getFoodStatus,
  getPaymentModeText,
  getServiceTypeNameAndImage,
  getTripStatus,
  getTripsValidation,
} from './tripTexts'
import { getWalletTransactionDesc } from './walletTexts'

test('a cancelled job shows as cancelled, no matter who has cancelled it', () => {
  expect([6, 7, 12].map(getTripStatus)).toEqual(Array(3).fill('Cancelled'))
  expect([9, 10, 11].map(getFoodStatus)).toEqual(Array(3).fill('Cancelled'))
})

test('codes without a text of their own get a general one', () => {
  expect([1, 4, 9, undefined].map(getTripStatus)).toEqual(Array(4).fill('Processing'))
  expect([1, 4, 6, 16].map(getFoodStatus)).toEqual(Array(4).fill('Processing'))
  // The number 3 is not the text '3', so it misses 'Corporate' and falls back to the taxi's name.
  expect(['1', '6', 3, undefined].map(getTripsValidation)).toEqual(Array(4).fill('E-Hailing'))
  expect([1, 4, undefined].map(getPaymentModeText)).toEqual(Array(3).fill('Cash'))
  expect(getWalletTransactionDesc(99, 'Correction')).toBe('Correction')
})

test('a reward for a referred driver has no description', () => {
  expect(getWalletTransactionDesc(12, 'Correction')).toBe('')
})

// Company 900 has no pictures of its own and gets those in serviceFacts. Type 8 has none of its
// own for these companies, so its picture is the same in all three rows.
test.each([
  ['66', 'ic_ReserveTaxiIcon', 'ic_ReserveRatelIcon'],
  ['641', 'ic_Ehail_brand', 'ic_Ehail_brand'],
  ['900', 'ic_TaxiHomeImage', 'ic_carhome_rental'],
] as const)('company %s shows taxi as %s and rental as %s', (company, taxi, rental) => {
  vi.spyOn(BuildSettings, 'COMPANY_ID', 'get').mockReturnValue(company)
  const pictures = [1, 2, 8].map(type => getServiceTypeNameAndImage(type).image)
  expect(pictures).toEqual([Images[taxi], Images[rental], Images.ic_ParcelHomeImage])
})
