import type { Numeric } from '#/config/codes/TripPricing'

/** Whether a job is booked for a later time. Some services tell it by a letter, others by a number. */
export const isForLater = ({ is_schedule }: { is_schedule?: Numeric | boolean }): boolean =>
  ['Y', '1'].includes(String(is_schedule))
