import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'

/** The names of the open routes, the lowest first. */
export const openRoutes = () => navigationRef.getRootState()?.routes.map(({ name }) => name)

/** Closes the request on top, as its screen does after the driver's answer. */
export const closeRequest = () => NavigationService.close({ key: NavigationService.getRoute()?.key ?? '' })
