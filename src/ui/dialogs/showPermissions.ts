import { Alert } from 'react-native'
import { device } from '#/platform/device'
import { expectPermission } from '#/platform/position'
import { Strings } from '#/strings/Strings'

function whereTheyAre(): string {
  if (!device.isIOS) return Strings.where_permissions_are
  const toNotifications = device.lacksHomeScreen
    ? Strings.add_to_home_screen_msg
    : Strings.where_notifications_are_on_iphone
  return `${Strings.where_permissions_are_on_iphone}\n\n${toNotifications}`
}

/** Tells the driver where he finds the permissions of this page, because a page cannot open the settings itself. */
export function showPermissions(): void {
  Alert.alert(Strings.GoToSettings, whereTheyAre())
  expectPermission()
}
