/*
 * Shows the driver's plans for each of his services, as tabs if there are several. A single
 * service fills the screen without a tab bar, and with none only the header is left.
 */
import { useState } from 'react'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { getDriverServiceTypes, serviceNameOf } from '#/rules/driverServices'
import { Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { MyTabs } from '#/ui/screen/MyTabs'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { TaxiSubscription } from './TaxiSubscription'

const plansOf = (service: number) => () => (
  <MainContainer>
    <TaxiSubscription serviceType={service} />
  </MainContainer>
)

/** Food has no tab here: its plans are of another kind. */
const chooseTabs = () =>
  getDriverServiceTypes()
    .filter(service => service !== TRIP_TYPE_FOOD_DELIVERY && !!serviceNameOf(service))
    .map(service => ({ name: serviceNameOf(service), component: plansOf(service) }))

function Subscriptions() {
  // Given as a function, `chooseTabs` runs once per mount. `plansOf` makes a new component type on
  // each call, so choosing again on every render would remount the pages and lose their state.
  const [tabs] = useState(chooseTabs)
  const Only = tabs[0]?.component
  return (
    <MainContainer isWide header={backHeader(Strings.MySubscriptionHeaderTitle)}>
      {tabs.length > 1 ? <MyTabs tabs={tabs} /> : Only && <Only />}
    </MainContainer>
  )
}

/** The driver's plans, a tab for each service. */
export const MySucscriptionDetail = WarpperComponent(Subscriptions)
