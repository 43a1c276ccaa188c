import type { Permission } from 'react-native'
import { phoneSwitches } from '#/platform/phoneSwitches'

/**
 * Calls back if the permission is granted, without asking the driver: the browser does that by itself when the camera or
 * the file dialog opens. That dialog only opens right after a touch, and a question before it would use up the touch.
 */
const whenGranted = (permission: Permission) => (callback: () => void) => {
  if ((phoneSwitches.permissions[permission] ?? 'granted') === 'granted') callback()
}

/** Each function calls back only if the permission is granted. If it is refused, nothing happens. */
export const PermissionHelper = {
  checkCameraPermission: whenGranted('android.permission.CAMERA'),
  checkGallryPermission: whenGranted('android.permission.READ_EXTERNAL_STORAGE'),
  checkStoragePermission: whenGranted('android.permission.WRITE_EXTERNAL_STORAGE'),
  /** Always calls back: browsers have no such permission, and the caller goes on in any case. */
  checkAppTrackinPermission: (callback: () => void): void => callback(),
}
