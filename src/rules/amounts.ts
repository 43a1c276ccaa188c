import { store } from '#/core/store/store'

type Amount = number | string | null | undefined

/** The pound in Arabic. It is the only currency that is written after the amount. */
const ARABIC_POUND = 'جنيه'

/** Removes the tiny errors of JavaScript's arithmetic, in which 0.1 + 0.2 is 0.30000000000000004. */
const exact = (amount: number): number => Number(amount.toPrecision(15))

/**
 * Converts an amount to whole hundredths. Calculate and compare with those, because in JavaScript 8.2 - 7.2 is less than
 * 1.
 */
export const hundredths = (amount: number | string): number => Math.round(Number(amount) * 100)

/** The number formats made so far. They are reused, because to make one takes longer than to draw a whole screen. */
const writers = new Map<string, Intl.NumberFormat>()

function writerOf(decimals: number, useGrouping: boolean): Intl.NumberFormat {
  const form = `${decimals}${useGrouping}`
  const known = writers.get(form)
  if (known) return known
  const writer = new Intl.NumberFormat('en', {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
    useGrouping,
    // So a small negative amount that is rounded to zero has no minus sign.
    signDisplay: 'negative',
  })
  writers.set(form, writer)
  return writer
}

const write = (amount: number, decimals: number, useGrouping = true): string =>
  writerOf(decimals, useGrouping).format(exact(amount))

export const formatCurrency = (currency: string, amount: number, decimals: number): string =>
  `${write(amount, decimals)} ${currency}`

/**
 * Writes an amount with the company's number of decimals, in its currency unless another one is given. The number 0 and
 * a missing amount always have two decimals, except in Arabic pounds.
 */
export function formatAmount(amount?: Amount, currency?: string): string {
  const { company, company_config } = store.getState().session
  const code = (currency || company?.company_currency || '').toUpperCase()
  const decimals = company_config?.trip_config.decimal ?? 0
  const isBehind = code === ARABIC_POUND
  if (!amount) return isBehind ? formatCurrency(code, 0, decimals) : `${code} 0.00`
  const number = Number.parseFloat(String(amount))
  if (Number.isNaN(number)) return `${code} ${amount}`
  return isBehind ? formatCurrency(code, number, decimals) : `${code} ${write(number, decimals)}`
}

/** Rounds a fare up to the next multiple of the company's step. Without a step the fare stays as it is. */
export function roundOffAmount(amount = 0): number {
  const step = store.getState().session.company_config?.trip_config.round_off
  return step ? exact(Math.ceil(exact(amount / step)) * step) : amount
}

/** Converts an amount to the company's second currency. Without one the amount stays the same. */
export function formateAmountByExchageRate(amount?: Amount): number {
  const rate = store.getState().session.secondary_company_currency?.currency_exchange_rate
  return exact(Number(write(Number(amount ?? 0), 2, false)) * (Number(rate) || 1))
}

/**
 * Converts an amount to the company's second currency and writes it with that. Without one it shows in the first
 * currency.
 */
export const formateAmountByCurrencyExchageRate = (amount?: Amount): string =>
  formatAmount(
    formateAmountByExchageRate(amount),
    store.getState().session.secondary_company_currency?.currency_code,
  )
