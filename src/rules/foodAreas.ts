import type { Id } from '#/base/ids'
import type { DeliveryServiceArea } from '#/core/records/food'
import { store } from '#/core/store/store'

/** Whether the company's couriers may work only in the areas that it has given them. */
export function isBoundToArea(): boolean {
  const config = store.getState().session.company_config?.delivery_config
  return config?.service_area_enable === 'Y' && config.restrict_service_area === 'Y'
}

// The phone keeps a courier's areas, also when the company stops binding him to them. Then they count no more.

/** The area that the courier is shown: of several the last. */
export const shownArea = (): DeliveryServiceArea | undefined =>
  isBoundToArea() ? store.getState().session.service_areas?.at(-1) : undefined

/** The area whose open orders a list shows: the one that a notice has named, else the one that he is shown. */
export const areaToList = (named?: Id): Id | undefined =>
  isBoundToArea() ? named || store.getState().session.serviceAreadID : undefined
