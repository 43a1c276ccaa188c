/*
 * Exports a navigation container ref beside a service whose calls do nothing: its methods leave
 * the ref alone, and `getRoute` returns `undefined`, so callers must cope with having no route.
 */
import { createNavigationContainerRef, type ParamListBase } from '@react-navigation/native'

export const navigationRef = createNavigationContainerRef<ParamListBase>()

type Params = Record<string, unknown>

export const NavigationService = {
  navigate(_name: string, _params?: Params): void {},
  push(_name: string, _params?: Params): void {},
  replace(_name: string, _params?: Params): void {},
  reset(_name: string, _params?: Params): void {},
  goBack(_event?: unknown): void {},
  getRoute(): { key: string; name: string; params?: object } | undefined {
    return undefined
  },
  navigateFood(_screenName: string, _params?: Params): void {},
}
