/*
 * Lets the driver propose another of his vehicle types for a rental, each with its own price. The
 * requests run one after the other, since each needs the answer before it: the driver's types, the
 * rental packages, the prices, and then the length of the way. `price` joins these into a list for
 * the choice, and the chosen type goes to the proposal, which sends it to the server.
 */
import { isSameId } from '#/base/ids'
import { TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import type { TaxEntry, TripPricing } from '#/config/codes/TripPricing'
import { keepAsker } from '#/core/navigation/asker'
import type { RentalPackage, RentalRecord } from '#/core/records/rental'
import { askOwnVehicleTypes, chooseVehicleType, type PricedVehicleType } from '#/jobs/Ride/chooseVehicleType'
import { giveUp, type Proposal } from '#/jobs/Ride/createProposal'
import type { OfferedVehicleType } from '#/net/clients/DriverVehicleApi'
import type { Pricing } from '#/net/clients/Pricing'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { getDistance } from '#/net/directions/DirectionsService'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { calculateRentalFare } from './calculateRentalFare'

/** The length and time of the rental's way. An open-ended rental is priced by its package alone, so both are 0. */
async function measure(trip: RentalRecord) {
  // With 0 km and 0 hours nothing can go beyond the package, so no directions are asked for.
  if (!trip.dropoff_location) return { kilometres: 0, hours: 0 }
  const { estimated_distance, estimated_time } = await getDistance({
    pickup_latitude: Number(trip.pickup_latitude),
    pickup_longitude: Number(trip.pickup_longitude),
    dropoff_latitude: Number(trip.dropoff_latitude),
    dropoff_longitude: Number(trip.dropoff_longitude),
  })
  // Metres become kilometres and minutes become hours, as `calculateRentalFare` expects: 12500 and
  // 90 give 12.5 km and 1.5 hours.
  return { kilometres: estimated_distance / 1000, hours: Number(estimated_time) / 60 }
}

/** Prices the vehicle types. A type for which the server has no price is left out. */
async function price(
  trip: RentalRecord,
  types: OfferedVehicleType[],
  rentalPackage: RentalPackage,
  prices: Pricing,
) {
  // The way is the same for each vehicle type, so it is measured once, before the loop.
  const { kilometres, hours } = await measure(trip)
  // `flatMap` filters and maps in one pass: an empty array drops the type, an array of one keeps
  // it.
  return types.flatMap((type): PricedVehicleType[] => {
    const cabType = prices.cab_type_list.find(({ id }) => isSameId(id, type.vehicle_type_id)) as
      | TripPricing
      | undefined
    if (!cabType?.pricing) return []
    // The surge of the vehicle type comes before the general one. The multiplier and the flat
    // price fall back separately, so one may come from the type and the other from the general
    // surge. A value of 0 is kept, since `??` passes over only null and undefined.
    const totalFare = calculateRentalFare(
      trip,
      cabType,
      prices.tax_list as TaxEntry[] | undefined,
      kilometres,
      hours,
      cabType.surge_price?.multiplier ?? prices.surge_price?.multiplier,
      cabType.surge_price?.flat_price ?? prices.surge_price?.flat_price,
      trip.payment_mode,
      rentalPackage,
      trip.no_of_passenger,
      trip.trip_luggage,
    )
    return [{ ...type, totalFare }]
  })
}

/**
 * A default in the parameter list replaces undefined but not null, so `??` is still needed for the
 * coordinates. The three drop-off fields are sent together or, for an open-ended rental, left out.
 */
const pricingParams = ({
  dropoff_location,
  dropoff_latitude = '',
  dropoff_longitude = '',
  ...trip
}: RentalRecord) => ({
  user_id: trip.user_id ?? '',
  pickup_location: trip.pickup_location ?? '',
  pickup_latitude: trip.pickup_latitude ?? '',
  pickup_longitude: trip.pickup_longitude ?? '',
  package_id: trip.package_id ?? '',
  ...(dropoff_location && {
    dropoff_location,
    dropoff_latitude: dropoff_latitude ?? '',
    dropoff_longitude: dropoff_longitude ?? '',
  }),
})

/** Offers the driver's other vehicle types. The phone works out the price of each for the rental's package. */
export function onChangeVehicleTypeClicked(trip: RentalRecord, proposal: Proposal): void {
  // The chosen id and title are spread after `fields`, so they win over fields of the same name.
  const propose = ({ vehicle_type_id, title, totalFare }: PricedVehicleType) =>
    proposal.propose({ vehicle_type_id }, title, totalFare, (fields, ...answers) =>
      rentalTripApi.changeVehicleTypeOnceArrived(
        { ...fields, vehicle_type_id, vehicle_type_name: title },
        ...answers,
      ),
    )

  askOwnVehicleTypes(TRIP_TYPE_RENTAL, types =>
    rentalTripApi.getRentalPackages(packages => {
      // The rental's record holds only the id of its package. The limits in kilometres and hours
      // come from this list, and without them no price can be worked out, so the attempt ends
      // here.
      const rentalPackage = packages?.package?.find(({ _id }) => isSameId(_id, trip.package_id))
      if (!rentalPackage) return ProgressDialog.hide()
      rentalTripApi.getRentalPricing(
        pricingParams(trip),
        prices =>
          keepAsker(price(trip, types, rentalPackage, prices)).then(
            priced => chooseVehicleType(trip, proposal, priced, propose),
            () => ProgressDialog.hide(),
          ),
        giveUp,
      )
    }, giveUp),
  )
}
