import { NavigationService } from '#/core/navigation/NavigationService'

/** The name of the open screen, as the live channel writes it to the log. */
export const screenName = (): string => NavigationService.getRoute()?.name || 'Screen Not found'
