import { beforeEach, expect, test } from 'vitest'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { setSessionField, store } from '#/core/store/store'
import {
  formatAmount,
  formateAmountByCurrencyExchageRate,
  formateAmountByExchageRate,
  roundOffAmount,
} from './amounts'

function setRounding(decimal: number, round_off = 0) {
  const config = getDefautDriverConfig()
  const trip_config = { ...config.trip_config, decimal, round_off }
  store.dispatch(setSessionField('company_config', { ...config, trip_config }))
}

const setSecondCurrency = (currency_code: string, currency_exchange_rate: number | string) =>
  store.dispatch(setSessionField('secondary_company_currency', { currency_code, currency_exchange_rate }))

beforeEach(() => {
  store.dispatch(setSessionField('company', { company_currency: 'eur' }))
  store.dispatch(setSessionField('secondary_company_currency', undefined))
})

test.each([
  { amount: 1000.5, decimals: 2, text: 'EUR 1,000.50' },
  { amount: 1234567.5, currency: 'usd', decimals: 2, text: 'USD 1,234,567.50' },
  { amount: -1234.5, decimals: 2, text: 'EUR -1,234.50' },
  { amount: 1234.5, decimals: 0, text: 'EUR 1,235' },
  // Half a cent is rounded up, though JavaScript stores 1.005 as a slightly smaller number.
  { amount: 1.005, decimals: 2, text: 'EUR 1.01' },
  { amount: 1.15 * 4.3, decimals: 2, text: 'EUR 4.95' },
  { amount: 0.1 + 0.2, decimals: 3, text: 'EUR 0.300' },
  { amount: -0.001, decimals: 2, text: 'EUR 0.00' },
  { amount: '12.5', decimals: 2, text: 'EUR 12.50' },
  { amount: '12.5 net', decimals: 2, text: 'EUR 12.50' },
  { amount: 'free', decimals: 2, text: 'EUR free' },
  { amount: '0', decimals: 3, text: 'EUR 0.000' },
  { amount: 0, currency: 'usd', decimals: 3, text: 'USD 0.00' },
  { amount: '', decimals: 0, text: 'EUR 0.00' },
  { amount: undefined, decimals: 0, text: 'EUR 0.00' },
  { amount: 1500, currency: 'جنيه', decimals: 2, text: '1,500.00 جنيه' },
  { amount: 0, currency: 'جنيه', decimals: 2, text: '0.00 جنيه' },
])('$amount with $decimals decimals reads "$text"', ({ amount, currency, decimals, text }) => {
  setRounding(decimals)
  expect(formatAmount(amount, currency)).toBe(text)
})

test('before a configuration is known, amounts have no decimals', () => {
  store.dispatch(setSessionField('company_config', undefined))
  expect(formatAmount(12.4)).toBe('EUR 12')
})

test.each([
  { amount: 10.2, step: 0.5, fare: 10.5 },
  { amount: 10.5, step: 0.5, fare: 10.5 },
  { amount: 11, step: 5, fare: 15 },
  { amount: 10.2, step: 0, fare: 10.2 },
  // This is 15.000000000000002, which must not be rounded up to 20.
  { amount: (0.1 + 0.2) * 50, step: 5, fare: 15 },
])('a fare of $amount in steps of $step is $fare', ({ amount, step, fare }) => {
  setRounding(2, step)
  expect(roundOffAmount(amount)).toBe(fare)
})

test('an amount is rounded to the cent before it is converted to the second currency, and not afterwards', () => {
  setRounding(2)
  setSecondCurrency('lbp', '1.1')
  expect(formateAmountByExchageRate('1.1')).toBe(1.21)
  setSecondCurrency('lbp', 3.75)
  expect(formateAmountByExchageRate(10.005)).toBe(37.5375)
  expect(formateAmountByExchageRate(undefined)).toBe(0)
  expect(formateAmountByCurrencyExchageRate(10.005)).toBe('LBP 37.54')
})

test('without a second currency an amount shows in the first one', () => {
  setRounding(2)
  expect(formateAmountByCurrencyExchageRate(12)).toBe(formatAmount(12))
})
