import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, rowOf } from '#/config/codes/services'
import { keepUnsentRoads, typeOfUnsent, unsentRoads } from '#/live/inHand/roads'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'
import { createTurn, fetchReachability } from '#/platform/reachability'

type OnFailure = (message?: string, errorCode?: number) => void
type Upload = (id: Id, road: readonly Coordinates[], onDone: () => void, onFailure: OnFailure) => void

const uploads: ByService<Upload> = {
  [TRIP_TYPE_NORMAL]: (id, ...given) => tripApi.addTripPath(id, TRIP_TYPE_NORMAL, ...given),
  [TRIP_TYPE_RENTAL]: rentalTripApi.addTripPath,
  [TRIP_TYPE_PARCEL_DELIVERY]: ParcelTripApi.addTripPath,
  [TRIP_TYPE_CARGO]: CargoTripApi.addTripPath,
  [TRIP_TYPE_FOOD_DELIVERY]: FoodDeliveryApi.addDeliveryPath,
}

let turn = createTurn()

/** A server that answers nonsense does so for long. After so many tries in vain the next end of a job is the next try. */
const MOST_TRIES = 20
let triesInVain = 0

/** Sends what is left to send, one road after the other, the latest first. Each position of the phone tries again. */
export async function sendRoadsInTurn(): Promise<void> {
  if (unsentRoads().length === 0 || !(await fetchReachability()).isConnected) return
  const road = unsentRoads().at(-1)
  const { take, succeed, fail } = turn
  if (!road || triesInVain === MOST_TRIES || !take()) return
  function forget(): void {
    keepUnsentRoads(unsentRoads().filter(other => other !== road))
    triesInVain = 0
    succeed()
    sendRoadsInTurn()
  }
  rowOf(uploads, typeOfUnsent(road))?.(road.trip_id, road.path, forget, (_message, errorCode) => {
    // What the server refuses it would refuse for ever.
    if (errorCode !== undefined) return forget()
    // The others may get through.
    keepUnsentRoads(unsentRoads().toSorted((one, other) => Number(other === road) - Number(one === road)))
    triesInVain++
    fail()
  })
}

/** Tries at once, whatever has failed before. */
export function sendUnsentRoads(): void {
  turn = createTurn()
  triesInVain = 0
  sendRoadsInTurn()
}
