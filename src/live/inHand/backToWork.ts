import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import { returnToWork } from './returnToWork'

/** Closes the screen that shows: to what lies beneath, else to the driver's work. It may stand as a back handler. */
export function backToWork(): true {
  if (navigationRef.isReady() && navigationRef.canGoBack()) NavigationService.goBack()
  else returnToWork()
  return true
}
