import { NavigationService, navigationRef } from '#/app/core/navigation/NavigationService'
import { leaveDroppedTrip } from '#/live/events/dropTrip'

/** Leaves without a rating: to what lies beneath, else on. The next rider waits, whether this one is rated or not. */
export function closeTripEnd(): void {
  if (navigationRef.isReady() && navigationRef.canGoBack()) NavigationService.goBack()
  else leaveDroppedTrip()
}
