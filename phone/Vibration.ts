import { Vibration as WebVibration } from 'react-native-web'

/** Whether the page may vibrate. Before the driver has touched it, the browser refuses that with a warning. */
const isAllowed = () => navigator.userActivation?.hasBeenActive ?? true

export const Vibration: typeof WebVibration = {
  cancel() {
    if (isAllowed()) WebVibration.cancel()
  },
  vibrate(pattern) {
    if (isAllowed()) WebVibration.vibrate(pattern)
  },
}
