import { joinWords } from '#/base/joinWords'
import { askToGoOffline, goOffline, workLeft } from '#/live/channel/goOffline'
import { type StoreProps, WarpperComponent } from '#/ui/screen/WarpperComponent'
import { SideMenuView } from './SideMenuView'
import { type DrawerNavigation, useSideMenu } from './useSideMenu'

type Props = StoreProps & { navigation: DrawerNavigation }

function SideMenuUI({ navigation, session }: Props) {
  const { items, version, onPress } = useSideMenu(navigation)
  const { first_name, last_name, dial_code, phone_number, image = '' } = session.user ?? {}
  return (
    <SideMenuView
      navigation={navigation}
      MenuItem={items}
      onPressLogout={onPress}
      onClickedOnline={() => (workLeft() ? askToGoOffline() : goOffline())}
      user={joinWords(first_name, last_name)}
      mobile={joinWords(dial_code, phone_number)}
      image={image}
      isOnline={session.isOnline}
      version={version}
    />
  )
}

/** What slides in over both homes: the driver, the ways to all else, and the way out. */
export const SideMenu = WarpperComponent(SideMenuUI)
