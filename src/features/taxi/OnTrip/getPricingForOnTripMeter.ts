/*
 * Asks the server for the prices of a trip and puts them into the stored trip. The request is
 * built from the stored record, and the reply is reduced to the entry of the trip's vehicle type,
 * merged with what applies to all types.
 */
import { isSameId } from '#/base/ids'
import type { TripPricing } from '#/config/codes/TripPricing'
import type { TripRecord } from '#/core/records/taxi'
import { store } from '#/core/store/store'
import { changeJob } from '#/live/inHand/heldJobs'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import type { Pricing } from '#/net/clients/Pricing'
import { storedTrip } from './taxiService'

/** The data by which the server prices a trip. */
export function getPricingApiParams(trip: TripRecord) {
  // The zones go out as a pair or not at all, and an empty list of stops is left out.
  const { pickup_zone_id, dropoff_zone_id, way_points } = trip
  return {
    user_id: store.getState().session.user?.id,
    pickup_location: trip.pickup_location ?? '',
    pickup_latitude: trip.pickup_latitude ?? '',
    pickup_longitude: trip.pickup_longitude ?? '',
    dropoff_location: trip.dropoff_location ?? '',
    dropoff_latitude: trip.dropoff_latitude ?? '',
    dropoff_longitude: trip.dropoff_longitude ?? '',
    ...(pickup_zone_id && dropoff_zone_id && { from_zone_id: pickup_zone_id, to_zone_id: dropoff_zone_id }),
    ...(way_points?.length && { way_points: JSON.stringify(way_points) }),
  }
}

/** Stores the prices in the trip. The phone works out the running fare from them. */
export function getPricingForOnTripMeter({ id, vehicle_type_id }: TripRecord, onFailure: () => void): void {
  // The trip is read from the store again when the reply comes, since it may have changed or gone
  // meanwhile. A surge value of the vehicle type wins over the common one, even if it is 0.
  function keep({ cab_type_list, ...common }: Pricing): void {
    const trip = storedTrip(id)
    const prices = cab_type_list?.find(type => isSameId(type.id, vehicle_type_id))
    if (!trip || !prices) return
    const pricing = {
      ...prices,
      surge_price: {
        multiplier: prices.surge_price?.multiplier ?? common.surge_price?.multiplier,
        flat_price: prices.surge_price?.flat_price ?? common.surge_price?.flat_price,
      },
      tax_list: common.tax_list,
    } as TripPricing
    changeJob({ pricing })
  }
  DriverHomeApi.getPricing(getPricingApiParams(storedTrip(id) ?? {}), keep, onFailure)
}
