import type { Numeric } from './TripPricing'

/** Whether a flag is on. The server writes some as truth values, some as numbers or their texts, and some as letters. */
export const isOn = (flag: Numeric | boolean | undefined): boolean =>
  !!flag && !['0', 'N'].includes(String(flag))
