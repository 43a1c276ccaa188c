import { useState } from 'react'
import { type SessionRecord, store } from '#/app/core/store/store'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { MyTabs } from '#/ui/screen/MyTabs'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { TaxiSubscription } from './TaxiSubscription'

/** Food has plans of another kind, and no tab. */
const LABELS = new Map<number, 'lblEHailing' | 'lblRental' | 'lblParcel' | 'lblCargo'>([
  [TRIP_TYPE_NORMAL, 'lblEHailing'],
  [TRIP_TYPE_RENTAL, 'lblRental'],
  [TRIP_TYPE_PARCEL_DELIVERY, 'lblParcel'],
  [TRIP_TYPE_CARGO, 'lblCargo'],
])

/** The driver's services as far as the phone knows them, else the company's. */
function servicesOf({ activeServices, HomeArray, company_config }: SessionRecord): number[] {
  const known = activeServices?.length ? activeServices : HomeArray
  if (known.length > 0) return known.map(({ service_type_id }) => Number(service_type_id))
  const modules = company_config?.module_config
  return [
    modules?.taxi_enabled !== 'N' && TRIP_TYPE_NORMAL,
    modules?.rental_enabled === 'Y' && TRIP_TYPE_RENTAL,
    modules?.parcel_delivery_enabled === 'Y' && TRIP_TYPE_PARCEL_DELIVERY,
    modules?.cargo_delivery_enabled === 'Y' && TRIP_TYPE_CARGO,
  ].filter(service => service !== false)
}

const chooseTabs = () =>
  servicesOf(store.getState().session).flatMap(serviceType => {
    const label = LABELS.get(serviceType)
    return label ? { name: Strings[label], component: () => <TaxiSubscription serviceType={serviceType} /> } : []
  })

function Subscriptions() {
  const [tabs] = useState(chooseTabs)
  const Only = tabs[0]?.component
  return (
    <MainContainer header={backHeader(Strings.MySubscriptionHeaderTitle)}>
      {tabs.length > 1 ? <MyTabs tabs={tabs} /> : Only && <Only />}
    </MainContainer>
  )
}

/** The driver's plans, a tab for each service. */
export const MySucscriptionDetail = WarpperComponent(Subscriptions)
