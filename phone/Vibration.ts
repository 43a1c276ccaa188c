import { Vibration as WebVibration } from 'react-native-web'

/** Until the driver has touched the page, a browser refuses to vibrate and complains. */
const isAllowed = () => navigator.userActivation?.hasBeenActive ?? true

export const Vibration: typeof WebVibration = {
  cancel() {
    if (isAllowed()) WebVibration.cancel()
  },
  vibrate(pattern) {
    if (isAllowed()) WebVibration.vibrate(pattern)
  },
}
