import { fullName } from '#/base/joinWords'
import { workInHand } from '#/live/inHand/heldJobs'
import { type StoreProps, WarpperComponent } from '#/ui/screen/WarpperComponent'
import { OfflineHomeView } from './OfflineHomeView'
import { getSelectedServices, isHeldBack } from './serviceList'
import { type HomeNavigation, useOfflineHome } from './useOfflineHome'

type Props = StoreProps & { navigation: HomeNavigation }

function OfflineHomeUI({ navigation, session }: Props) {
  const { list, onlineAPI, onRefresh, checkForError, rechargeOrSubscription } = useOfflineHome(navigation)
  const hasWork = workInHand().length > 0
  return (
    <OfflineHomeView
      arrHomeList={list.services}
      selectedServices={getSelectedServices(list)}
      loading={list.loading}
      refreshing={list.refreshing}
      hasLoadFailed={list.hasLoadFailed}
      forceDisableOnline={list.hasLoadFailed || (!hasWork && isHeldBack(list))}
      hasWork={hasWork}
      username={fullName(session.user)}
      userImage={session.user?.image ?? ''}
      onRefresh={onRefresh}
      checkForError={checkForError}
      onClickedSubscriptionRecharge={rechargeOrSubscription}
      onClickedOnline={onlineAPI}
      navigation={navigation}
    />
  )
}

/** The home of a driver who is offline: he picks the services that he wants to work, and goes online. */
export const OfflineHome = WarpperComponent(OfflineHomeUI)
