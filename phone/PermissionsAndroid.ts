import type { Permission, PermissionStatus, PermissionsAndroidStatic } from 'react-native'
import { phoneSwitches } from './phoneSwitches'

const PERMISSIONS = {
  ACCESS_BACKGROUND_LOCATION: 'android.permission.ACCESS_BACKGROUND_LOCATION',
  ACCESS_COARSE_LOCATION: 'android.permission.ACCESS_COARSE_LOCATION',
  ACCESS_FINE_LOCATION: 'android.permission.ACCESS_FINE_LOCATION',
  CAMERA: 'android.permission.CAMERA',
  POST_NOTIFICATIONS: 'android.permission.POST_NOTIFICATIONS',
  READ_CONTACTS: 'android.permission.READ_CONTACTS',
  READ_EXTERNAL_STORAGE: 'android.permission.READ_EXTERNAL_STORAGE',
  READ_MEDIA_IMAGES: 'android.permission.READ_MEDIA_IMAGES',
  WRITE_EXTERNAL_STORAGE: 'android.permission.WRITE_EXTERNAL_STORAGE',
} as const satisfies Partial<PermissionsAndroidStatic['PERMISSIONS']>

const RESULTS = { GRANTED: 'granted', DENIED: 'denied', NEVER_ASK_AGAIN: 'never_ask_again' } as const

/** A permission for which the browser can ask the driver ahead of its use. */
type Gate = { name: PermissionName; ask(): Promise<boolean> }

const position: Gate = {
  name: 'geolocation',
  ask: () =>
    new Promise(resolve =>
      navigator.geolocation.getCurrentPosition(
        () => resolve(true),
        ({ code, PERMISSION_DENIED }) => resolve(code !== PERMISSION_DENIED),
        { maximumAge: Number.POSITIVE_INFINITY, timeout: 1 },
      ),
    ),
}

const camera: Gate = {
  name: 'camera',
  async ask() {
    const stream = await navigator.mediaDevices.getUserMedia({ video: true })
    for (const track of stream.getTracks()) track.stop()
    return true
  },
}

const notifications: Gate = {
  name: 'notifications',
  ask: async () => (await Notification.requestPermission()) === 'granted',
}

/**
 * The browser's permission for each of react-native's. Files and contacts need none: the driver chooses them himself in
 * the browser's own dialogs.
 */
const gates: Partial<Record<Permission, Gate>> = {
  [PERMISSIONS.ACCESS_BACKGROUND_LOCATION]: position,
  [PERMISSIONS.ACCESS_COARSE_LOCATION]: position,
  [PERMISSIONS.ACCESS_FINE_LOCATION]: position,
  [PERMISSIONS.CAMERA]: camera,
  [PERMISSIONS.POST_NOTIFICATIONS]: notifications,
}

async function stateOf({ name }: Gate): Promise<PermissionState> {
  try {
    return (await navigator.permissions.query({ name })).state
  } catch {
    // This browser does not reveal the state of the permission.
    return 'prompt'
  }
}

async function check(permission: Permission): Promise<boolean> {
  const answer = phoneSwitches.permissions[permission]
  if (answer) return answer === RESULTS.GRANTED
  const gate = gates[permission]
  return !gate || (await stateOf(gate)) === 'granted'
}

async function request(permission: Permission): Promise<PermissionStatus> {
  const answer = phoneSwitches.permissions[permission]
  if (answer) return answer
  const gate = gates[permission]
  if (!gate || (await gate.ask().catch(() => false))) return RESULTS.GRANTED
  return (await stateOf(gate)) === 'denied' ? RESULTS.NEVER_ASK_AGAIN : RESULTS.DENIED
}

async function requestMultiple(permissions: Permission[]) {
  const answers: Partial<Record<Permission, PermissionStatus>> = {}
  // One after the other, so that the driver sees one question at a time.
  for (const permission of permissions) answers[permission] = await request(permission)
  return answers
}

export const PermissionsAndroid = { PERMISSIONS, RESULTS, check, request, requestMultiple }
