import type { Numeric } from '#/config/TripPricing'
import { read } from '#/live/fareParts'

/** What is left to pay of an amount, without the crumbs of binary arithmetic, which would count as money owed. */
export const restOf = (amount: Numeric | undefined, paid: Numeric | undefined): number =>
  Number((read(amount) - read(paid)).toFixed(6))
