import type { Permission, PermissionStatus } from 'react-native'

type Switches = {
  system?: 'android' | 'ios'
  permissions: Partial<Record<Permission, PermissionStatus>>
  canDrawOverlays?: boolean
  hasAutomaticTime?: boolean
  hasPlayServices?: boolean
  /** The phone's position is faked. */
  isLocationMock?: boolean
  /** Package ids of the other applications on the phone. */
  installedApps?: readonly string[]
}

/** Answers in place of the phone's own, for tests and for developers who try the application without a phone. */
export const phoneSwitches: Switches = { permissions: {} }
