import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'

/** The names of the open routes, the lowest first. */
export const openRoutes = () => navigationRef.getRootState()?.routes.map(({ name }) => name)

/** As its own screen does once the driver has answered. */
export const closeRequest = () => NavigationService.close({ key: NavigationService.getRoute()?.key ?? '' })
