import { store } from '#/core/store/store'

/** Whether the company's couriers may work only in the areas that it has given them. */
export function isBoundToArea(): boolean {
  const config = store.getState().session.company_config?.delivery_config
  return config?.service_area_enable === 'Y' && config.restrict_service_area === 'Y'
}
