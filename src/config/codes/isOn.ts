import type { Numeric } from './TripPricing'

/** Whether a flag from the server is on. Flags come as true and false, as 1 and 0 (number or text), or as "Y" and "N". */
export const isOn = (flag: Numeric | boolean | undefined): boolean =>
  !!flag && !['0', 'N'].includes(String(flag))
