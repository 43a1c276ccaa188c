import type { Numeric } from '#/config/codes/TripPricing'
import { read } from '#/live/fare/fareParts'

/** What is left to pay of an amount, never below 0. It is rounded, or an error of binary arithmetic would count as owed. */
export const restOf = (amount: Numeric | undefined, paid: Numeric | undefined): number =>
  Math.max(0, Number((read(amount) - read(paid)).toFixed(6)))

/** The server's word for a trip of which no wallet has paid anything. */
export const NO_WALLET_PART = 4001
