import { setSessionField, store } from '#/app/core/store/store'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { serviceFlags } from '../serviceFlags'

/** Drops the other services from those that the driver is online for. */
function keepServices(isKept: (service: number) => boolean): void {
  const { HomeArray } = store.getState().session
  const kept = HomeArray.filter(({ service_type_id }) => isKept(service_type_id))
  if (kept.length < HomeArray.length) store.dispatch(setSessionField('HomeArray', kept))
}

/** Drops what the company has switched off. */
export function checkForCompanyEnabledService(): void {
  const modules = store.getState().session.company_config?.module_config
  const disabled = serviceFlags.filter(([, flag]) => modules?.[flag] === 'N').map(([service]) => service)
  keepServices(service => !disabled.includes(service))
}

/** Drops what the server no longer lists for the driver. */
export function getDriverActiveServiceTypes(): void {
  DriverHomeApi.getDashboardAPI(store.getState().session.user?.id ?? '', reply => {
    const listed = reply?.service_type_list?.map(({ service_type_id }) => Number(service_type_id))
    if (listed) keepServices(service => listed.includes(service))
  })
}
