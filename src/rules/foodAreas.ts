import type { Id } from '#/base/ids'
import type { DeliveryServiceArea } from '#/core/records/food'
import { store } from '#/core/store/store'

/** Whether the company's couriers may work only in the areas that it has given them. */
export function isBoundToArea(): boolean {
  const config = store.getState().session.company_config?.delivery_config
  return config?.service_area_enable === 'Y' && config.restrict_service_area === 'Y'
}

// The phone still keeps a courier's areas when the company no longer limits him to them. So ask `isBoundToArea` before
// you use them.

/** The area that the courier sees on the map. If he has several, it is the last one. */
export const shownArea = (): DeliveryServiceArea | undefined =>
  isBoundToArea() ? store.getState().session.service_areas?.at(-1) : undefined

/** The area whose open orders are listed: the one that a notice has named, or else the one that the map shows. */
export const areaToList = (named?: Id): Id | undefined =>
  isBoundToArea() ? named || store.getState().session.serviceAreadID : undefined
