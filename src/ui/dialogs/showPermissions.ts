import { Alert } from 'react-native'
import { device } from '#/platform/device'
import { keepNote, readNote } from '#/platform/siteNotes'
import { Strings } from '#/strings/Strings'

function whereTheyAre(): string {
  if (!device.isIOS) return Strings.where_permissions_are
  const toNotifications = device.lacksHomeScreen
    ? Strings.add_to_home_screen_msg
    : Strings.where_notifications_are_on_iphone
  return `${Strings.where_permissions_are_on_iphone}\n\n${toNotifications}`
}

/** Tells the driver where he finds the permissions of this page, because a page cannot open the settings itself. */
export const showPermissions = (): void => Alert.alert(Strings.GoToSettings, whereTheyAre())

const TOLD = 'home-screen-told'

/** Tells the driver, once, if his phone gives him no notifications unless he adds the application to its Home Screen. */
export function showWayToHomeScreen(): void {
  if (!device.lacksHomeScreen || readNote(TOLD)) return
  keepNote(TOLD, 'yes')
  Alert.alert(Strings.add_to_home_screen, Strings.add_to_home_screen_msg)
}
