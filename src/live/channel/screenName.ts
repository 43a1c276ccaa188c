import { NavigationService } from '#/core/navigation/NavigationService'

/** What the log records of the live channel call the screen that shows. */
export const screenName = (): string => NavigationService.getRoute()?.name || 'Screen Not found'
