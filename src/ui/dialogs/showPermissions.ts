import { Alert } from 'react-native'
import { Strings } from '#/strings/Strings'

/** A page cannot open the settings. It says where the browser keeps what the driver has refused. */
export const showPermissions = (): void => Alert.alert(Strings.GoToSettings, Strings.where_permissions_are)
