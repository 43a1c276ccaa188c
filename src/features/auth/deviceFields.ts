import { store } from '#/core/store/store'
import { getDeviceType } from '#/rules/getDeviceType'

const NO_PUSH_TOKEN = 'no-push-token'

/** What the server stores about the phone on which a driver signs in or registers. */
export function deviceFields() {
  const { fcmToken, deviceInfo } = store.getState().session
  return {
    device_id: fcmToken || NO_PUSH_TOKEN,
    device_info: JSON.stringify(deviceInfo ?? {}),
    device_type: getDeviceType(),
  }
}
