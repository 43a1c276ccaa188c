import type { DistanceRange, Numeric, TaxEntry } from '#/config/codes/TripPricing'
import { roundOffAmount } from '#/rules/amounts'

type Given = Numeric | undefined

/** Makes a number of what the server may have sent as text, which `+` would join and not add. Returns 0 if it is missing. */
export const toNumber = (value: Given): number => Number(value) || 0

/** Rounds an amount up to the company's smallest step, if it has one. */
export const roundUp = (amount: Given): number => roundOffAmount(toNumber(amount))

/** If `kind` is 1, `value` is a percentage of `whole`. Otherwise it is a fixed amount. */
export const partOf = (whole: number, kind: Given, value: Given): number =>
  toNumber(kind) === 1 ? (whole * toNumber(value)) / 100 : toNumber(value)

export const sumOf = (entries: readonly { value?: Numeric }[] = []): number =>
  entries.reduce((sum, { value }) => sum + toNumber(value), 0)

/** The taxes on a fare. The `value` of each entry is its amount. */
export const taxesOn = (fare: number, taxes: readonly TaxEntry[] | undefined): TaxEntry[] | undefined =>
  taxes?.map(tax => ({ ...tax, value: partOf(fare, tax.type, tax.value) }))

/** The price of the distance that the base fare does not include. */
export const fareOfDistance = (distance: number, included: Given, price: Given): number =>
  roundUp(Math.max(distance - Math.max(toNumber(included), 0), 0) * toNumber(price))

/**
 * The price of a distance by ranges. Each range has its own price per unit, for the part of the distance within it. If
 * the last range has an end, the distance beyond it costs nothing.
 */
export function fareByRanges(distance: number, ranges: readonly DistanceRange[] = []): number {
  let fare = 0
  let remaining = distance
  for (const { min, max, value } of ranges) {
    const start = Math.max(toNumber(min) - 1, 0)
    const end = toNumber(max) || Number.POSITIVE_INFINITY
    if (start + remaining <= end) return fare + remaining * toNumber(value)
    fare += (end - start) * toNumber(value)
    remaining -= end - start
  }
  return fare
}
