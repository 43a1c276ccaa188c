import { store } from '#/core/store/store'

type Amount = number | string | null | undefined

/** The pound as Arabic writes it: the one currency that stands behind its amount. */
const ARABIC_POUND = 'جنيه'

/** Takes away what binary arithmetic leaves behind the last true digit: 0.1 + 0.2 is 0.30000000000000004. */
const exact = (amount: number): number => Number(amount.toPrecision(15))

/** Money is reckoned in hundredths: in binary fractions 8.2 less 7.2 is below 1. */
export const hundredths = (amount: number | string): number => Math.round(Number(amount) * 100)

/** Kept by what they were made for, because making one takes longer than drawing a whole screen. */
const writers = new Map<string, Intl.NumberFormat>()

function writerOf(decimals: number, useGrouping: boolean): Intl.NumberFormat {
  const form = `${decimals}${useGrouping}`
  const known = writers.get(form)
  if (known) return known
  const writer = new Intl.NumberFormat('en', {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
    useGrouping,
    // A small negative amount that rounds to zero is written without its sign.
    signDisplay: 'negative',
  })
  writers.set(form, writer)
  return writer
}

const write = (amount: number, decimals: number, useGrouping = true): string =>
  writerOf(decimals, useGrouping).format(exact(amount))

export const formatCurrency = (currency: string, amount: number, decimals: number): string =>
  `${write(amount, decimals)} ${currency}`

/** An amount as the company writes it, in its own currency unless another is named. */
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

/** A fare raised to the next multiple of the company's step, where it has one. */
export function roundOffAmount(amount = 0): number {
  const step = store.getState().session.company_config?.trip_config.round_off
  return step ? exact(Math.ceil(exact(amount / step)) * step) : amount
}

/** An amount in the company's second currency; the same amount when it has none. */
export function formateAmountByExchageRate(amount?: Amount): number {
  const rate = store.getState().session.secondary_company_currency?.currency_exchange_rate
  return exact(Number(write(Number(amount ?? 0), 2, false)) * (Number(rate) || 1))
}

/** An amount written in the company's second currency; in its own when it has no second one. */
export const formateAmountByCurrencyExchageRate = (amount?: Amount): string =>
  formatAmount(
    formateAmountByExchageRate(amount),
    store.getState().session.secondary_company_currency?.currency_code,
  )
