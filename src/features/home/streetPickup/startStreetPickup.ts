import type { Coordinates } from '#/base/geo'
import { type Id, isSameId } from '#/base/ids'
import { STATUS_ACCEPTED, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import { keepAsker, rememberAsker } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PickedPlace, StreetPassenger, StreetVehicleType } from '#/core/navigation/params/home'
import { store } from '#/core/store/store'
import { compareNotes, nameOf } from '#/live/inHand/compareNotes'
import { beginNow, isHis, waitsForTurn } from '#/live/inHand/heldJobs'
import { askFor, hearAnswer, isGone, STREET_PICKUP } from '#/live/inHand/lastWord'
import { addressInTime } from '#/live/location/addressInTime'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { DriverHomeApi, type StreetPickupRequest } from '#/net/clients/DriverHomeApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import type { Pickup } from '#/net/clients/Pricing'
import type { GiveUp } from '#/net/request/operation'
import { isBusy } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { chooseVehicleType } from './vehicleTypes'

/** Milliseconds. */
const BEFORE_SHEET = 1000

/** Takes the spinner away and tells the driver why the trip does not start. */
export function giveUp(message: string): void {
  ProgressDialog.hide()
  showErrorToast(message)
}

export const pickupAt = async (place: Coordinates): Promise<Pickup> => ({
  pickup_location: await addressInTime(place),
  pickup_latitude: place.latitude,
  pickup_longitude: place.longitude,
})

function passengerFields(passenger: StreetPassenger | undefined) {
  if (!passenger) return undefined
  const { user_id, dial_code, phone_number, name } = passenger
  return user_id ? { user_id } : { dial_code, phone_no: phone_number, name }
}

/** The calls that start a trip. There are several if the driver has pressed again because no answer came. */
const starts = new Set<GiveUp | undefined>()

/** Call this with each start that is sent. What comes first opens the trip, and no answer to the others counts any more. */
export const noteStart = (start: GiveUp | undefined): void => void starts.add(start)

/**
 * The trip comes before all other jobs in hand. Its screen finds out how far it has come. If the reply to the start comes
 * late, the phone may have found the trip before, and the driver may even have ended it.
 */
export function openStreetTrip(id: Id, destination?: PickedPlace): void {
  const trip = { id, type: TRIP_TYPE_NORMAL, status: STATUS_ACCEPTED }
  // The trip has an id now, so the note without an id is no longer needed.
  hearAnswer(STREET_PICKUP, false)
  for (const giveUpStart of starts) giveUpStart?.()
  starts.clear()
  if ((isHis(trip) && !waitsForTurn(trip)) || isGone(trip)) return
  beginNow(trip)
  NavigationService.reset('OnTrip', { trip: { id }, destination })
}

/**
 * Call this after a start has failed, with the code if the server has refused it. The server may have started the trip all
 * the same: the reply was lost, or the page was reloaded before it came, and now the server refuses a second trip. The
 * driver must not drive off without the screen of his trip.
 */
export function openTripIfStarted(errorCode: number | undefined, destination?: PickedPlace): void {
  const isRefused = errorCode !== undefined
  // Notes that the start has got no reply. If the question below gets none either, `compareNotes` repeats it. After a
  // refusal one question is enough.
  if (!isRefused) askFor(STREET_PICKUP)
  const lookAgain = isRefused ? () => {} : compareNotes
  DashboardApi.checkActiveRide(
    { driver_id: store.getState().session.user?.id ?? '' },
    ride => {
      const trip = nameOf(ride)
      // The server may name a ride that the driver has accepted meanwhile.
      if (!ride?.id || isHis(trip)) return
      // For a while the server may still name the trip before this one.
      if (isGone(trip)) lookAgain()
      else if (trip.type !== TRIP_TYPE_NORMAL) {
        // The server has refused the start because of a job of which the phone has not heard.
        if (isRefused) compareNotes()
      } else {
        // The driver still reads this because the reply was lost, but the trip has started.
        Snackbar.hide(Strings.something_went_wrong)
        openStreetTrip(ride.id, destination)
      }
    },
    lookAgain,
  )
}

/**
 * Starts the trip and opens its screen, unless the driver has accepted another one meanwhile. The destination is not
 * sent to the server: only the trip's screen gets it.
 */
export function sendStreetPickup(
  trip: Pickup & Partial<StreetPickupRequest>,
  passenger?: StreetPassenger,
  destination?: PickedPlace,
): void {
  function onFailed(message: string, errorCode?: number): void {
    giveUp(message)
    openTripIfStarted(errorCode, destination)
  }

  if (isBusy()) {
    ProgressDialog.hide()
    return
  }
  const driver_id = store.getState().session.user?.id
  const start = DriverHomeApi.streetPickupAPI(
    {
      driver_id,
      payment_mode: PAYMENT_CASH,
      est_distance: 0,
      est_time: 0,
      ...trip,
      ...passengerFields(passenger),
    },
    reply => {
      if (!reply?.id) return onFailed(Strings.something_went_wrong)
      ProgressDialog.hide()
      openStreetTrip(reply.id, destination)
    },
    onFailed,
  )
  noteStart(start)
}

/** The driver's vehicle and its type. He may have chosen the type himself. Rejects if no answer comes. */
export const findVehicle = async (chosenType?: Id) => ({
  vehicle_id: await DriverProfileApi.getAssignedVehicleId(),
  vehicle_type_id: chosenType ?? (await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL)),
})

/** The spinner stays up until the end, so that no second trip can be started meanwhile. */
async function startWithType(
  location: Coordinates,
  passenger?: StreetPassenger,
  chosenType?: Id,
): Promise<void> {
  ProgressDialog.show()
  const [vehicle, pickup, operator_id] = await keepAsker(
    Promise.all([
      findVehicle(chosenType).catch(() => undefined),
      pickupAt(location),
      DriverProfileApi.getOperatorId(),
    ]),
  )
  if (!vehicle) return giveUp(Strings.something_went_wrong)
  const { vehicle_id, vehicle_type_id } = vehicle
  if (!vehicle_id || !vehicle_type_id) return giveUp(Strings.Error_5002)
  const user_id = store.getState().session.user?.id
  DriverHomeApi.getSurgePricingAPI(
    { user_id, ...pickup },
    reply => {
      if (!reply?.cab_type_list) return giveUp(Strings.something_went_wrong)
      const priced = reply.cab_type_list.find(({ id }) => isSameId(id, vehicle_type_id))
      const surge = (part: 'multiplier' | 'flat_price') =>
        Number(priced?.surge_price?.[part]) || Number(reply.surge_price?.[part]) || 0
      const prices = {
        surge_multiplier: surge('multiplier'),
        surge_flat: surge('flat_price'),
        price_type: priced?.pricing?.calculation_method,
      }
      sendStreetPickup({ ...pickup, ...prices, operator_id, vehicle_id, vehicle_type_id }, passenger)
    },
    giveUp,
  )
}

type Offer = { location: Coordinates; vehicleTypeList?: StreetVehicleType[]; selectedVehicleTypeId?: Id }

/**
 * Starts a trip without an estimate. If only one vehicle type is offered, the assigned type is used; otherwise the
 * driver chooses one.
 */
export function startStreetPickup(offer: Offer, passenger?: StreetPassenger): void {
  const { location, vehicleTypeList = [], selectedVehicleTypeId } = offer
  if (vehicleTypeList.length === 1) return void startWithType(location, passenger)
  const forAsker = rememberAsker()
  const ask = () => {
    ProgressDialog.hide()
    chooseVehicleType(vehicleTypeList, selectedVehicleTypeId, type =>
      startWithType(location, passenger, type.vehicle_type_id),
    )
  }
  setTimeout(forAsker, BEFORE_SHEET, ask)
}
