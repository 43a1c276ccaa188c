import { useState } from 'react'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { getDriverServiceTypes } from '#/config/utils/driverServices'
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

const chooseTabs = () =>
  getDriverServiceTypes().flatMap(serviceType => {
    const label = LABELS.get(serviceType)
    return label
      ? { name: Strings[label], component: () => <TaxiSubscription serviceType={serviceType} /> }
      : []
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
