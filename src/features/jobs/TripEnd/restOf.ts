import type { Numeric } from '#/config/codes/TripPricing'
import { read } from '#/live/fare/fareParts'

/** What is left to pay of an amount, without the crumbs of binary arithmetic, which would count as money owed. */
export const restOf = (amount: Numeric | undefined, paid: Numeric | undefined): number =>
  Number((read(amount) - read(paid)).toFixed(6))
