/*
 * Runs the price screen of a street pickup: it loads the driver's vehicle and the types on offer,
 * keeps the choices, and asks for a price once type and destination are both known. The last
 * estimate is stored beside the choices and compared with them at each render, so a late answer to
 * an earlier choice is never shown. `startStreetPickup` works from the estimate that passed this
 * comparison.
 */
import { useState } from 'react'
import { type Id, isSameId } from '#/base/ids'
import { keepAsker } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PickedPlace, StreetPassenger, StreetVehicleType } from '#/core/navigation/params/home'
import { store } from '#/core/store/store'
import { findVehicle, pickupAt, sendStreetPickup } from '#/features/home/streetPickup/startStreetPickup'
import { chooseVehicleType, getStreetVehicleTypes } from '#/features/home/streetPickup/vehicleTypes'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { amountTextOf, breakdownOf, type Estimate, getEstimate } from './estimate'

type Vehicle = { vehicle_id?: Id; vehicle_type_id?: Id; vehicleList: StreetVehicleType[] }

/**
 * The vehicle is awaited before the list is requested, because `answer` joins both into one
 * result. Without an error code the whole load counts as failed, and the screen offers a retry.
 */
const loadVehicle: Load<Vehicle> = async (onSuccess, onError) => {
  const vehicle = await keepAsker(findVehicle())
  function answer(vehicleList: StreetVehicleType[] = []): void {
    ProgressDialog.hide()
    onSuccess({ ...vehicle, vehicleList })
  }
  // If the server refuses the list, the type of the driver's own vehicle is used.
  getStreetVehicleTypes(answer, errorCode => (errorCode === undefined ? onError() : answer()))
}

export function useStreetPickupTrip(userData: StreetPassenger | undefined) {
  const vehicle = useLoaded(loadVehicle)
  const { vehicle_id, vehicle_type_id, vehicleList = [] } = vehicle.data ?? {}
  const [chosenType, setChosenType] = useState<StreetVehicleType>()
  const [destination, setDestination] = useState<PickedPlace>()
  const [lastEstimate, setLastEstimate] = useState<Estimate>()

  const isMultipleVehicleData = vehicleList.length > 1
  // With two or more types this is undefined until the driver has chosen. With one or none the
  // type of his own vehicle counts, provided that he has a vehicle.
  const typeId = isMultipleVehicleData ? chosenType?.vehicle_type_id : vehicle_id && vehicle_type_id
  // The price only counts for the destination and the type that are chosen now.
  const estimate =
    lastEstimate?.destination === destination && isSameId(lastEstimate?.vehicleTypeId, typeId)
      ? lastEstimate
      : undefined

  // The old price is cleared first, so it cannot be seen or started while the new one is on its
  // way. Place and type come as arguments because state set in the same handler is not yet visible
  // here.
  function price(place: PickedPlace | undefined, type: Id | undefined): void {
    setLastEstimate(undefined)
    if (place && type) getEstimate(place, type, setLastEstimate)
  }

  async function startStreetPickup(): Promise<void> {
    const here = store.getState().session.current_location?.region
    if (!estimate) return
    if (!vehicle_id) return showErrorToast(Strings.Error_5002)
    if (!here) return showErrorToast(Strings.msgNoLocationFound)
    ProgressDialog.show()
    // Type, surge and zones come from the estimate, so that the trip matches the price on the
    // screen. Without a surge both surge fields are 0.
    const trip = {
      ...(await keepAsker(pickupAt(here))),
      surge_multiplier: estimate.surge_price?.multiplier ?? 0,
      surge_flat: estimate.surge_price?.flat_price ?? 0,
      vehicle_id,
      vehicle_type_id: estimate.vehicleTypeId,
      price_type: estimate.pricing?.calculation_method,
      pickup_zone_id: estimate.fromZoneId,
      dropoff_zone_id: estimate.toZoneId,
    }
    sendStreetPickup(trip, userData, estimate.destination)
  }

  return {
    vehicle,
    isMultipleVehicleData,
    typeTitle: chosenType?.title,
    hasType: !!typeId,
    address: destination?.address,
    amount: estimate && amountTextOf(estimate),
    startStreetPickup,

    // Before any choice the first type in the list is passed as the current one, but `typeId`
    // stays undefined until the driver picks.
    chooseType: () =>
      chooseVehicleType(vehicleList, (chosenType ?? vehicleList[0])?.vehicle_type_id, type => {
        setChosenType(type)
        price(destination, type.vehicle_type_id)
      }),

    chooseDestination: () =>
      NavigationService.push('SelectLocation', {
        onSelect({ address, region }) {
          // The very same object goes into the state and into the request. `estimate` compares
          // destinations by identity, so a second copy would hide the price for good.
          const place = { address, region }
          setDestination(place)
          price(place, typeId)
        },
      }),

    openBreakdown: () => estimate && NavigationService.push('FareBreakdownView', breakdownOf(estimate)),
  }
}
