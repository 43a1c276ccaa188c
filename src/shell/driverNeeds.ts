import { type Id, isSameId } from '#/base/ids'
import { withoutAbsent } from '#/base/readJson'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import type { DeliveryServiceArea } from '#/core/records/food'
import { setSessionField, store } from '#/core/store/store'
import { deviceFields } from '#/features/auth/deviceFields'
import { subscribedMQTTTopic } from '#/live/channel/LiveChannelService'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { withoutPassword } from '#/net/clients/fields'
import { registerApi } from '#/net/clients/registerApi'

// What the application asks the server for a driver who is signed in. `sessionNeeds.ts` says when.

const driverId = (): Id => store.getState().session.user?.id ?? ''

/**
 * Asks for the driver's details, which the server keeps apart from his account. The most important one is his operator.
 */
export async function askOperator(): Promise<void> {
  const id = driverId()
  const { operator_id, ...details } = withoutPassword(await registerApi.getDriverDetails(id))
  const user = { ...withoutAbsent(details), id, operator_id: operator_id || undefined }
  if (isSameId(id, driverId())) store.dispatch(setSessionField('user', user))
}

export const askVehicle = () => DriverProfileApi.refreshVehicle(driverId())

export const tellPushToken = () =>
  DriverProfileApi.changeInBackground({
    _path: driverId(),
    ...deviceFields(),
    user_type: Number(COMMON_USER_TYPE_DRIVER),
  })

async function listenToAreas(areas: DeliveryServiceArea[] = []): Promise<void> {
  const company = store.getState().session.company?.company_id
  await Promise.all(areas.map(area => area.id && subscribedMQTTTopic(`servicearea/${company}/${area.id}`, 1)))
}

/** Listens to the open orders in all of a courier's areas. */
export async function followFoodAreas(): Promise<void> {
  const id = driverId()
  const isStillSignedIn = () => isSameId(id, driverId())
  const reply = await DriverHomeApi.findServiceAreas(id).catch(async failure => {
    // The server may refuse to name the areas, as during maintenance. Then the areas count that the phone still knows.
    if (isStillSignedIn()) await listenToAreas(store.getState().session.service_areas)
    throw failure
  })
  if (!isStillSignedIn()) return
  const areas = reply?.service_area ?? []
  store.dispatch(setSessionField('service_areas', areas))
  // If there are several areas, the driver sees the last one.
  const shown = areas.at(-1)?.id
  if (shown) store.dispatch(setSessionField('serviceAreadID', shown))
  await listenToAreas(areas)
}
