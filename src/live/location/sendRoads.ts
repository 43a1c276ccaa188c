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

/**
 * After so many failures in a row, positions cause no more tries, because the server may be faulty for a long time. The
 * next try is by `sendUnsentRoads`, as at the end of the next job.
 */
const MOST_TRIES = 20
let triesInVain = 0

/**
 * Sends the paths of finished jobs, one after the other, the latest first. Called with each position, until all are
 * sent.
 */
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
    // If the server refuses a path, it would always refuse it, so the path is dropped.
    if (errorCode !== undefined) return forget()
    // The others are tried first now, because this one may be the reason for the failure.
    keepUnsentRoads(unsentRoads().toSorted((one, other) => Number(other === road) - Number(one === road)))
    triesInVain++
    fail()
  })
}

/** Sends the paths at once, even if that has failed just before. */
export function sendUnsentRoads(): void {
  turn = createTurn()
  triesInVain = 0
  sendRoadsInTurn()
}
