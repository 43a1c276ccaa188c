import {
  CommonActions,
  createNavigationContainerRef,
  type NavigationRoute,
  type NavigationState,
  type ParamListBase,
  type Route,
  StackActions,
} from '@react-navigation/native'
import { speak } from '#/core/language'
import { formsToReopen, noteFormRoutes } from '#/core/store/keptForm'
import { setCovered } from '#/platform/cover'
import { allowPageZoom } from '#/platform/pageZoom'
import { isJobScreen, isRequestPopup } from './jobRoutes'
import type { ScreenParams } from './RouteParams'

/** The mounted navigation container; empty until the root navigator has chosen its first route. */
export const navigationRef = createNavigationContainerRef<ParamListBase>()

/** The driver is at a food order: its live screen is open, perhaps beneath others. */
export let foodLiveTaskInStack = false

const followers = new Set<() => void>()

/** For what goes with a screen. Returns the function that ends it. */
export function followScreens(listener: () => void): () => void {
  followers.add(listener)
  return () => {
    followers.delete(listener)
  }
}

/** To be called when the root stack stands, and after each change. What lies over all screens makes way for a request. */
export function noteOpenRoutes(): void {
  const { routes = [] } = rootStack() ?? {}
  foodLiveTaskInStack = routes.some(route => route.name === 'FoodLiveTask')
  const top = routes.at(-1)?.name
  setCovered(isRequestPopup(top))
  allowPageZoom(!top || !isJobScreen(top))
  noteFormRoutes(routes)
  for (const follow of [...followers]) follow()
}

/** A screen's name and the params that it asks for. */
type Args<Name extends keyof ScreenParams> = undefined extends ScreenParams[Name]
  ? [name: Name, params?: ScreenParams[Name]]
  : [name: Name, params: ScreenParams[Name]]

const rootStack = () => (navigationRef.isReady() ? navigationRef.getRootState() : undefined)

/** The open screens, from the lowest to the one before the driver. The requests above them do not count. */
export const openScreens = (): { key: string; name: string }[] =>
  rootStack()?.routes.filter(({ name }) => !isRequestPopup(name)) ?? []

/** The navigator that holds a route of that name: the root stack, else one mounted inside it (the home drawer). */
function navigatorOf(name: string): Pick<NavigationState, 'key'> | undefined {
  const root = rootStack()
  if (!root || root.routeNames.includes(name)) return root
  const inside = root.routes.map(route => route.state as NavigationState | undefined)
  return inside.findLast(state => state?.routeNames.includes(name))
}

/** Inside the home drawer "Home" or "MainHome". A screen's tabs do not count. */
function inDrawer(route: NavigationRoute<ParamListBase, string> | undefined): Route<string> | undefined {
  const { routes, index = 0 } = (route?.name === 'Home' && route.state) || {}
  return (routes?.[index] as Route<string> | undefined) ?? route
}

/**
 * Moves the application between its screens, from anywhere. A call that nothing mounted can follow does nothing. While a
 * request is open, all of this happens beneath it (`requestsOnTop.ts`).
 */
export const NavigationService = {
  /** Returns to the latest open route of that name, its params merged with these; opens it when none is open. */
  navigate<Name extends keyof ScreenParams>(...[name, params]: Args<Name>): void {
    const target = navigatorOf(name)?.key
    if (!target) return
    navigationRef.dispatch({ ...CommonActions.navigate(name, params, { pop: true, merge: true }), target })
  },

  /** Opens a route on top, even when one of that name is open already. */
  push<Name extends keyof ScreenParams>(...[name, params]: Args<Name>): void {
    const root = rootStack()
    if (!root?.routeNames.includes(name)) return
    navigationRef.dispatch({ ...StackActions.push(name, params), target: root.key })
  },

  /** Puts a route in the place of the one that shows. */
  replace<Name extends keyof ScreenParams>(...[name, params]: Args<Name>): void {
    const root = rootStack()
    if (!root?.routeNames.includes(name)) return
    navigationRef.dispatch({ ...StackActions.replace(name, params), target: root.key })
  },

  /**
   * Closes all screens and opens this one. "MainHome" does so inside the home drawer. Above the first home of a page lie
   * the forms that a reload has taken from the driver. A request closes only other requests.
   */
  reset<Name extends keyof ScreenParams>(...[name, params]: Args<Name>): void {
    const target = navigatorOf(name)?.key
    if (!target) return
    // The screens beneath a request are drawn already.
    if (!isRequestPopup(name)) speak()
    const forms = name === 'Home' || name === 'IntroScreen' ? formsToReopen() : []
    const routes = [{ name, params }, ...forms]
    navigationRef.dispatch({ ...CommonActions.reset({ index: routes.length - 1, routes }), target })
  },

  /** The words of an open request have changed: its screen draws the newer ones. */
  renewRequest(before: unknown, body: unknown): void {
    const route = rootStack()?.routes.find(
      ({ name, params }) => isRequestPopup(name) && (params as { body?: unknown })?.body === before,
    )
    if (route) navigationRef.dispatch({ ...CommonActions.setParams({ body }), source: route.key })
  },

  /** For the end of a session: nobody is left to answer the requests that are open. */
  closeRequests(): void {
    const root = rootStack()
    const screens: { name: string }[] = root?.routes.filter(({ name }) => !isRequestPopup(name)) ?? []
    if (!root || screens.length === root.routes.length) return
    const routes = screens.length > 0 ? screens : [{ name: 'Splash' }]
    const closing = {
      ...CommonActions.reset({ index: routes.length - 1, routes }),
      target: root.key,
      closesRequests: true,
    }
    navigationRef.dispatch(closing)
  },

  /** Closes the route that shows. It may stand as a press handler: the event is disregarded. */
  goBack(_event?: unknown): void {
    if (navigationRef.isReady() && navigationRef.canGoBack()) navigationRef.goBack()
  },

  /** Closes this route wherever it lies. After a wait, `goBack` might close another that has opened above it. */
  close({ key }: { key: string }): void {
    const root = rootStack()
    if (!root?.routes.some(route => route.key === key)) return
    navigationRef.dispatch({ ...StackActions.pop(), source: key, target: root.key })
  },

  /** Whether this route is still there, before the driver or beneath others. */
  isOpen: ({ key }: { key: string }): boolean => openScreens().some(route => route.key === key),

  /** The route that the driver sees. */
  getRoute: () => inDrawer(rootStack()?.routes.at(-1)),

  /** The same beneath a request: where the driver is, and finds himself once he has answered. */
  getScreen: () => inDrawer(rootStack()?.routes.findLast(({ name }) => !isRequestPopup(name))),

  /** Others know it by its name: keep it, but build nothing on it. */
  navigateFood(screenName: string, params?: object): void {
    NavigationService.navigate('FoodHome', { screenName, params })
  },
}
