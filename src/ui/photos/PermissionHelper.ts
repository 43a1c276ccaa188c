import type { Permission } from 'react-native'
import { phoneSwitches } from '#/platform/phoneSwitches'

/**
 * The browser asks by itself when its camera or its file dialog opens, so a page has these permissions unless the
 * phone says otherwise. To ask beforehand would use up the touch that the dialog needs.
 */
const whenGranted = (permission: Permission) => (callback: () => void) => {
  if ((phoneSwitches.permissions[permission] ?? 'granted') === 'granted') callback()
}

/** Each calls back only when the permission is granted. A refusal is not reported. */
export const PermissionHelper = {
  checkCameraPermission: whenGranted('android.permission.CAMERA'),
  checkGallryPermission: whenGranted('android.permission.READ_EXTERNAL_STORAGE'),
  checkStoragePermission: whenGranted('android.permission.WRITE_EXTERNAL_STORAGE'),
  /** A page is never asked about tracking, and the caller goes on whatever the answer is. */
  checkAppTrackinPermission: (callback: () => void): void => callback(),
}
