import type { DistanceRange, Numeric, TaxEntry } from '#/config/codes/TripPricing'
import { roundOffAmount } from '#/rules/amounts'

type Given = Numeric | undefined

/** The server writes some numbers as text, which `+` would join. What is missing counts as 0. */
export const read = (value: Given): number => Number(value) || 0

/** Raised to the company's step, where it has one. */
export const roundUp = (amount: Given): number => roundOffAmount(read(amount))

/** Kind 1 is a percentage of the whole, any other a fixed amount. */
export const partOf = (whole: number, kind: Given, value: Given): number =>
  read(kind) === 1 ? (whole * read(value)) / 100 : read(value)

export const sumOf = (entries: readonly { value?: Numeric }[] = []): number =>
  entries.reduce((sum, { value }) => sum + read(value), 0)

/** The taxes on a fare, each entry with its own amount. */
export const taxesOn = (fare: number, taxes: readonly TaxEntry[] | undefined): TaxEntry[] | undefined =>
  taxes?.map(tax => ({ ...tax, value: partOf(fare, tax.type, tax.value) }))

/** The distance beyond what the base fare includes. */
export const fareOfDistance = (distance: number, included: Given, price: Given): number =>
  roundUp(Math.max(distance - Math.max(read(included), 0), 0) * read(price))

/** Each range charges what of the distance falls into it. What lies beyond a closed last range costs nothing. */
export function fareByRanges(distance: number, ranges: readonly DistanceRange[] = []): number {
  let fare = 0
  let remaining = distance
  for (const { min, max, value } of ranges) {
    const start = Math.max(read(min) - 1, 0)
    const end = read(max) || Number.POSITIVE_INFINITY
    if (start + remaining <= end) return fare + remaining * read(value)
    fare += (end - start) * read(value)
    remaining -= end - start
  }
  return fare
}
