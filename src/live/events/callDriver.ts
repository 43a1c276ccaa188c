import { AppState } from 'react-native'
import { type News, tell } from '#/live/notifications/notices'
import { AwsUtils } from '#/platform/AwsUtils'
import { device } from '#/platform/device'

const isAway = () => AppState.currentState === 'background' || AppState.currentState === 'inactive'

/**
 * Brings the application to the front on an Android phone. If the phone does not allow that, the driver gets a notice
 * instead. Does nothing on other phones.
 */
export function comeToFront(news: News): void {
  if (device.isAndroid && isAway() && !AwsUtils.openApp()) tell(news)
}

/** Calls the driver if he is looking at another application. */
export function callDriver(news: News): void {
  if (device.isAndroid) comeToFront(news)
  else if (isAway()) tell(news)
}

/**
 * Like `callDriver`. But on phones on which the application cannot come to the front by itself, the notice even shows
 * while the driver is looking at the application.
 */
export function callOrNotify(news: News): void {
  if (device.isAndroid) comeToFront(news)
  else tell(news)
}
