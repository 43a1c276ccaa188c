import { AppState } from 'react-native'
import { type News, tell } from '#/live/notifications/notices'
import { AwsUtils } from '#/platform/AwsUtils'
import { device } from '#/platform/device'

const isAway = () => AppState.currentState === 'background' || AppState.currentState === 'inactive'

/** Brings the application to the front. Where the phone does not let it come, the driver is called back. */
export function comeToFront(news: News): void {
  if (device.isAndroid && isAway() && !AwsUtils.openApp()) tell(news)
}

/** Calls a driver who looks elsewhere. */
export function callDriver(news: News): void {
  if (device.isAndroid) comeToFront(news)
  else if (isAway()) tell(news)
}

/** As `callDriver`, but where the application never comes by itself the notification shows even while he looks at it. */
export function callOrNotify(news: News): void {
  if (device.isAndroid) comeToFront(news)
  else tell(news)
}
