import { useEffect, useState } from 'react'
import { useSelector } from 'react-redux'
import { hasSupportChat } from '#/config/edition/hasSupportChat'
import { NavigationService } from '#/core/navigation/NavigationService'
import { type State, store } from '#/core/store/store'
import { whatWaits } from '#/live/channel/goOffline'
import { SupportChat } from '#/live/events/SupportChat'
import { getDeviceInfo } from '#/net/getDeviceInfo'
import { Strings } from '#/strings/Strings'
import { confirm, inform } from '#/ui/dialogs/confirm'
import { onceDrawn } from '#/ui/onceDrawn'
import { logout } from './logout'
import { getMenuItems, type MenuItem } from './MenuItem'
import { openStorePage } from './openStorePage'

/** The drawer that holds the two homes. */
export type DrawerNavigation = {
  closeDrawer(): void
  navigate(home: 'Home' | 'MainHome'): void
}

const isOnline = () => store.getState().session.isOnline

const explainLogout = () =>
  inform({
    title: Strings.alert,
    message: Strings.logout_info_message,
  })

const confirmLogout = (closeDrawer: () => void) =>
  confirm({
    title: Strings.logout,
    message: [whatWaits(), Strings.logoutMsg].filter(Boolean).join('\n'),
    cancelable: false,
    favoursNo: true,
    onYes: () => logout(closeDrawer),
  })

export function useSideMenu(navigation: DrawerNavigation) {
  const company_config = useSelector(({ session }: State) => session.company_config)
  const [version, setVersion] = useState('')
  useEffect(() => {
    if (hasSupportChat()) SupportChat.configureFreshchat()
    getDeviceInfo().then(
      ({ DeviceVersionName }) => setVersion(DeviceVersionName),
      error => console.log('The version stays unknown', error),
    )
  }, [])

  function onPress({ route }: MenuItem) {
    switch (route) {
      case 'Logout':
        return isOnline() ? explainLogout() : confirmLogout(() => navigation.closeDrawer())
      case 'rate_us':
        return openStorePage()
      case 'FreshChat':
        return SupportChat.showFreshchatConversations()
    }
    if (route === 'Home') {
      navigation.closeDrawer()
      return navigation.navigate(isOnline() ? 'MainHome' : 'Home')
    }
    NavigationService.push(route)
    // The menu closes only when the new screen already covers it.
    onceDrawn(() => navigation.closeDrawer())
  }

  return { items: getMenuItems({ company_config }, explainLogout), version, onPress }
}
