import { SERVICES, serviceFacts } from '#/config/codes/services'
import { isList, type PaymentOptions } from '#/config/edition/defaultEdition'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { store } from '#/core/store/store'

/** The services that the company has switched on. */
export function getEnableServices() {
  const modules = store.getState().session.company_config?.module_config
  const enabledService = SERVICES.map(service => serviceFacts[service])
    .filter(({ flag }) => modules?.[flag] === 'Y')
    .map(({ listed }) => listed)
    .sort((one, other) => one.id - other.id)
  const has = (service: string) => enabledService.some(({ name }) => name === service)
  return {
    taxiEnabled: has('taxi'),
    foodEnabled: has('food'),
    parcelEnabled: has('parcel'),
    rentalEnabled: has('rental'),
    cargoEnabled: has('cargo'),
    enabledService,
  }
}

function ofCompany<Entry>(options: PaymentOptions<Entry>): readonly Entry[] | undefined {
  return isList(options) ? options : options[String(store.getState().session.company?.company_id)]
}

/**
 * The payment options of the driver's company, as three lists of the same length and order. They are `undefined` if the
 * edition lists them by company and has none for his.
 */
export const getPaymentConstants = () => ({
  payment_gateway_type: ofCompany(EditionConfig.payment_gateway_type),
  payment_gateway_id: ofCompany(EditionConfig.payment_gateway_id),
  payment_gateway_names: ofCompany(EditionConfig.payment_gateway_names),
})
