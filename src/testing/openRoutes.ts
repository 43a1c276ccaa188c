import { navigationRef } from '#/core/navigation/NavigationService'

/** The names of the open routes, the lowest first. */
export const openRoutes = () => navigationRef.getRootState()?.routes.map(({ name }) => name)
