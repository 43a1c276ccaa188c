import type { HomeDrawerParams } from '#/core/navigation/params/shell'
import { WarpperComponent, withoutStore } from '#/ui/screen/WarpperComponent'
import { OnlineHomeView } from './OnlineHomeView'
import { ServicePanel } from './ServicePanel'
import { useOnlineHome } from './useOnlineHome'

type Props = {
  navigation: { openDrawer(): void }
  /** The service in the route's params only counts when the screen opens. */
  route: { params?: HomeDrawerParams['MainHome'] }
}

function OnlineHomeUI({ navigation, route }: Props) {
  const { selectedService, ...handlers } = useOnlineHome(route.params)
  return (
    <OnlineHomeView
      {...handlers}
      navigation={navigation}
      selectedService={selectedService}
      selectedView={selectedService && <ServicePanel {...selectedService} />}
    />
  )
}

/** The home of a driver who is online: the panel of one of his services, and the button to go offline. */
export const OnlineHome = WarpperComponent(withoutStore(OnlineHomeUI))
