/*
 * Joins the store and useSideMenu to the view: it picks the driver's data, turns names and number
 * into finished texts, and hands presses on to the hook or to switchOffline. It draws nothing
 * itself.
 */
import { useSelector } from 'react-redux'
import { fullName, joinWords } from '#/base/joinWords'
import type { State } from '#/core/store/store'
import { switchOffline } from '#/live/channel/goOffline'
import { WarpperComponent, withoutStore } from '#/ui/screen/WarpperComponent'
import { SideMenuView } from './SideMenuView'
import { type DrawerNavigation, useSideMenu } from './useSideMenu'

type Props = { navigation: DrawerNavigation }

function SideMenuUI({ navigation }: Props) {
  const { items, version, onPress } = useSideMenu(navigation)
  // Single fields are selected, not the whole session. A new position changes the session, but not
  // these values, and so does not redraw the menu.
  const isOnline = useSelector(({ session }: State) => session.isOnline)
  const user = useSelector(({ session }: State) => session.user)
  // The user can be missing. The texts are then made from undefined parts, and the image becomes
  // an empty text.
  const { dial_code, phone_number, image = '' } = user ?? {}
  return (
    <SideMenuView
      navigation={navigation}
      MenuItem={items}
      onPressLogout={onPress}
      onClickedOnline={switchOffline}
      user={fullName(user)}
      mobile={joinWords(dial_code, phone_number)}
      image={image}
      isOnline={isOnline}
      version={version}
    />
  )
}

/**
 * The menu that slides in above both homes, with the driver's profile, the screens that he can open, and the sign-out.
 */
export const SideMenu = WarpperComponent(withoutStore(SideMenuUI))
