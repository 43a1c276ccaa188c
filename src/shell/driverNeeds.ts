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

// The questions of a driver who is signed in. `sessionNeeds.ts` says when they are asked.

const driverId = (): Id => store.getState().session.user?.id ?? ''

/** What the server keeps of the driver apart from his account, his operator above all. */
export async function askOperator(): Promise<void> {
  const id = driverId()
  const { operator_id, ...details } = withoutPassword(await registerApi.getDriverDetails(id))
  const user = { ...withoutAbsent(details), id, operator_id: operator_id || undefined }
  if (isSameId(id, driverId())) store.dispatch(setSessionField('user', user))
}

export const askVehicle = () => DriverProfileApi.refreshVehicle(driverId())

export const tellPushToken = () =>
  DriverProfileApi.noteChange({
    _path: driverId(),
    ...deviceFields(),
    user_type: Number(COMMON_USER_TYPE_DRIVER),
  })

async function listenToAreas(areas: DeliveryServiceArea[] = []): Promise<void> {
  const company = store.getState().session.company?.company_id
  await Promise.all(areas.map(area => area.id && subscribedMQTTTopic(`servicearea/${company}/${area.id}`, 1)))
}

/** Has a courier hear of the orders that anybody in one of his areas may take. */
export async function followFoodAreas(): Promise<void> {
  const id = driverId()
  // The server may refuse to tell his areas, as under maintenance, or not answer at all. He hears of orders all the same.
  await listenToAreas(store.getState().session.service_areas)
  const areas = (await DriverHomeApi.findServiceAreas(id))?.service_area ?? []
  if (!isSameId(id, driverId())) return
  store.dispatch(setSessionField('service_areas', areas))
  // Of several the last is the one that he is shown.
  const shown = areas.at(-1)?.id
  if (shown) store.dispatch(setSessionField('serviceAreadID', shown))
  await listenToAreas(areas)
}
