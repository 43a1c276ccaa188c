/*
 * Gets the price of a street trip and turns it into what the screens show. `getEstimate` finds the
 * zones of both ends, asks the server and picks the entry of the wanted vehicle type. It hands
 * that on together with the destination and type it was asked for, so the caller can tell whether
 * the price still fits. `amountTextOf` and `breakdownOf` both build on `totalOf`, so they agree on
 * the total.
 */
import { type Coordinates, isInPolygon } from '#/base/geo'
import { type Id, isSameId } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { Numeric, TripPricing } from '#/config/codes/TripPricing'
import type { PickedPlace } from '#/core/navigation/params/home'
import { store } from '#/core/store/store'
import { giveUp } from '#/features/home/streetPickup/startStreetPickup'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

/** A price, with the destination, the vehicle type and the zones to which it applies. */
export type Estimate = TripPricing & {
  destination: PickedPlace
  vehicleTypeId: Id
  fromZoneId?: string
  toZoneId?: string
}

/**
 * Where zones overlap, the first one in the list wins. The result is undefined without a position,
 * without loaded zones, or outside all of them.
 */
function zoneAt(place: Coordinates | undefined): string | undefined {
  const zones = store.getState().session.zone_models?.zone
  const zone = place && zones?.find(({ geofence_area }) => isInPolygon(place, geofence_area))
  // As a string even a zone id of 0 counts as present in the check for `isByZones`, since '0' is
  // truthy.
  return zone && String(zone.zone_id)
}

/** Asks for the price of the way from the driver's position. `onEstimate` is only called if there is an amount. */
export function getEstimate(
  destination: PickedPlace,
  vehicleTypeId: Id,
  onEstimate: (estimate: Estimate) => void,
): void {
  const { user, current_location, company_config } = store.getState().session
  const here = current_location?.region
  const [fromZoneId, toZoneId] = [zoneAt(here), zoneAt(destination.region)]
  // Both ends must lie in a zone. If only one does, no zone id is sent, though the estimate still
  // carries the one that was found.
  const isByZones = company_config?.module_config.zone_pricing_enabled === 'Y' && fromZoneId && toZoneId
  ProgressDialog.show()
  DriverHomeApi.getPricing(
    {
      user_id: user?.id,
      pickup_latitude: here?.latitude,
      pickup_longitude: here?.longitude,
      dropoff_location: destination.address,
      dropoff_latitude: destination.region.latitude,
      dropoff_longitude: destination.region.longitude,
      ...(isByZones && { from_zone_id: fromZoneId, to_zone_id: toZoneId }),
    },
    reply => {
      const priced = reply?.cab_type_list?.find(({ id }) => isSameId(id, vehicleTypeId))
      if (!priced) return giveUp(Strings.something_went_wrong)
      ProgressDialog.hide()
      // A missing, zero or unreadable amount ends here, and the caller hears nothing.
      if (!Number(priced.final_fare?.amount)) return
      // The surge of the vehicle type goes before the one of the whole reply, which only fills in
      // for null or undefined.
      const surge_price = priced.surge_price ?? reply.surge_price
      onEstimate({ ...priced, surge_price, destination, vehicleTypeId, fromZoneId, toZoneId })
    },
    giveUp,
  )
}

/**
 * An amount of '10' and a tax of '2.5' give 12.5. A missing tax counts as 0; the amount needs no
 * such fallback, because `getEstimate` passes on no estimate without one.
 */
const totalOf = ({ final_fare }: Estimate) =>
  Number(final_fare?.amount) + (Number(final_fare?.tax_amount) || 0)

export function amountTextOf(estimate: Estimate): string {
  const total = totalOf(estimate)
  const hasSecondCurrency = !!store.getState().session.secondary_company_currency?.currency_code
  return formatAmount(total) + (hasSecondCurrency ? ` (${formateAmountByCurrencyExchageRate(total)})` : '')
}

export function breakdownOf(estimate: Estimate): FareBreakdown {
  const { pricing, final_fare: fare, zone_price_model: zone, surge_price } = estimate
  // A zone value of 0 counts as not set: with 0 for the zone and 5 as the usual fare, the result
  // is 5.
  const either = (ofZone?: Numeric, usual?: Numeric) => (Number(ofZone) ? ofZone : usual)
  return {
    baseFare: either(zone?.base_fare, pricing?.base_fare),
    minFare: either(zone?.minimum_fare, pricing?.minimum_fare),
    distanceFare: either(zone?.charge_per_kilometer, fare?.distance_fare),
    timeFare: either(zone?.ride_time_charge, fare?.time_fare),
    tax: fare?.tax_amount,
    trip_fare: fare?.amount,
    totalAmount: totalOf(estimate),
    surgeMultiplier: surge_price?.multiplier,
    surgeFlatPrice: fare?.surge_fare,
    calculationMethod: pricing?.calculation_method,
    booking_fee: fare?.booking_fee,
    fromRating: false,
  }
}
