import { Alert } from 'react-native'
import { Strings } from '#/strings/Strings'

/** Tells the driver where he finds the browser's permissions, because a page cannot open the settings itself. */
export const showPermissions = (): void => Alert.alert(Strings.GoToSettings, Strings.where_permissions_are)
