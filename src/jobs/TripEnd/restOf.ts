import type { Numeric } from '#/config/codes/TripPricing'
import { toNumber } from '#/live/fare/fareParts'

/** What is left to pay, never below 0. Rounded, as a tiny error of the arithmetic would count as a debt. */
export const restOf = (amount: Numeric | undefined, paid: Numeric | undefined): number =>
  Math.max(0, Number((toNumber(amount) - toNumber(paid)).toFixed(6)))
