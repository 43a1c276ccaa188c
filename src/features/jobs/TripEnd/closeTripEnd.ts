import { NavigationService, navigationRef } from '#/app/NavigationService'

export const openOnlineHome = (): void => NavigationService.reset('Home', { screen: 'MainHome' })

/** Leaves without a rating: to what lies beneath, else to the online home. */
export function closeTripEnd(): void {
  if (navigationRef.isReady() && navigationRef.canGoBack()) NavigationService.goBack()
  else openOnlineHome()
}
