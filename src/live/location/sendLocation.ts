import type { LocationFix } from '#/base/geo'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { EventBus } from '#/core/EventBus'
import { store } from '#/core/store/store'
import { publishToPeer } from '#/live/channel/peerMessages'
import { computeOnTripPricing } from '#/live/fare/computeOnTripPricing'
import { pathOf } from '#/live/inHand/roads'
import { withoutDetours } from './leaveOutDetours'

const MINUTE = 60_000

/** Sends the driver's position to the rider, and tells the open screens what the trip costs up to now. */
export function sendLocation({ latitude, longitude }: LocationFix): void {
  const { trip: job = {}, currentTrip } = store.getState().trip
  const rider = job.user_id || job.requested_by || job.customer_id
  if (!rider) return

  const { id: tripId = '' } = currentTrip
  const road = pathOf(currentTrip)
  const { distance = 0, duration = 0 } = road ? withoutDetours(currentTrip, road) : {}
  const { pricing: prices } = job
  const pricing = prices && computeOnTripPricing(prices, prices.tax_list, distance, duration / MINUTE, job)
  if (pricing) EventBus.post('onPricingChange', pricing)

  const position = { latitude, longitude }
  const record = EditionConfig.onTripPricing ? { ...position, distance, pricing } : position
  // If the rider is out of reach, the broker need not keep this position for him. The next one is enough.
  publishToPeer('setLocation', tripId, rider, record, 0)
}
