import { isList, type PaymentOptions } from '#/config/edition/defaultEdition'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { store } from '#/core/store/store'

// These ids number this list only; they are no trip types.
const SERVICES = [
  { id: 1, name: 'taxi', module: 'taxi_enabled' },
  { id: 2, name: 'food', module: 'food_delivery_enabled' },
  { id: 3, name: 'rental', module: 'rental_enabled' },
  { id: 4, name: 'parcel', module: 'parcel_delivery_enabled' },
  { id: 5, name: 'cargo', module: 'cargo_delivery_enabled' },
] as const

type ServiceName = (typeof SERVICES)[number]['name']

/** The services that the company has switched on. */
export function getEnableServices() {
  const modules = store.getState().session.company_config?.module_config
  const enabled = SERVICES.filter(({ module }) => modules?.[module] === 'Y')
  const has = (service: ServiceName) => enabled.some(({ name }) => name === service)
  return {
    taxiEnabled: has('taxi'),
    foodEnabled: has('food'),
    parcelEnabled: has('parcel'),
    rentalEnabled: has('rental'),
    cargoEnabled: has('cargo'),
    enabledService: enabled.map(({ id, name }) => ({ id, name })),
  }
}

function ofCompany<Entry>(options: PaymentOptions<Entry>): readonly Entry[] | undefined {
  return isList(options) ? options : options[String(store.getState().session.company?.company_id)]
}

/**
 * The payment options of the driver's company: three lists, alike in length and order. An edition that keeps them by
 * company may have none for his.
 */
export const getPaymentConstants = () => ({
  payment_gateway_type: ofCompany(EditionConfig.payment_gateway_type),
  payment_gateway_id: ofCompany(EditionConfig.payment_gateway_id),
  payment_gateway_names: ofCompany(EditionConfig.payment_gateway_names),
})
