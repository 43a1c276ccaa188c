import type { Permission, PermissionStatus } from 'react-native'

type Switches = {
  system?: 'android' | 'ios'
  permissions: Partial<Record<Permission, PermissionStatus>>
  canDrawOverlays?: boolean
  hasAutomaticTime?: boolean
  hasPlayServices?: boolean
  /** The phone's position is a feigned one. */
  isLocationMock?: boolean
  /** Package ids of the other applications on the phone. */
  installedApps?: readonly string[]
}

/** Answers given in the phone's place, by tests and by whoever tries the application at a desk. */
export const phoneSwitches: Switches = { permissions: {} }
