import type { Numeric } from '#/config/codes/TripPricing'
import { read } from '#/live/fare/fareParts'

/** What is left to pay of an amount, never below 0. It is rounded, or an error of binary arithmetic would count as owed. */
export const restOf = (amount: Numeric | undefined, paid: Numeric | undefined): number =>
  Math.max(0, Number((read(amount) - read(paid)).toFixed(6)))
