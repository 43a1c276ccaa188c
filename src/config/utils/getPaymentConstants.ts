import { store } from '#/app/core/store/store'
import { isList, type PaymentOptions } from '#/config/edition/defaultEdition'
import { EditionConfig } from '#/config/edition/EditionConfig'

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
