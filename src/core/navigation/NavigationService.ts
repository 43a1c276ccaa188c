import {
  CommonActions,
  createNavigationContainerRef,
  type NavigationRoute,
  type NavigationState,
  type ParamListBase,
  type Route,
  StackActions,
} from '@react-navigation/native'
import { type Id, isSameId } from '#/base/ids'
import { speak } from '#/core/language'
import { formsToReopen, noteFormRoutes } from '#/core/store/keptForm'
import { setCovered } from '#/platform/cover'
import { allowPageZoom } from '#/platform/pageZoom'
import { isJobScreen, isRequestPopup } from './jobRoutes'
import type { ScreenParams } from './RouteParams'

/** The mounted navigation container. Not ready until the first screen has been chosen. */
export const navigationRef = createNavigationContainerRef<ParamListBase>()

/**
 * Whether the screen of a running food order is open, perhaps beneath others. Nothing here uses it. Others may know it by
 * this name, so keep it, but do not build on it.
 */
export let foodLiveTaskInStack = false

const followers = new Set<() => void>()

/** Calls back after each change of the open screens. Returns a function that unsubscribes. */
export function followScreens(listener: () => void): () => void {
  followers.add(listener)
  return () => {
    followers.delete(listener)
  }
}

/**
 * Call this when the first screens are open, and after each change. Among other things it hides dialogs and notices while
 * a request shows.
 */
export function noteOpenRoutes(): void {
  const { routes = [] } = rootStack() ?? {}
  foodLiveTaskInStack = routes.some(route => route.name === 'FoodLiveTask')
  const top = routes.at(-1)?.name
  setCovered(isRequestPopup(top))
  allowPageZoom(!top || !isJobScreen(top))
  noteFormRoutes(routes)
  for (const follow of [...followers]) follow()
}

/** A screen's name and its params, which may be left out only if the screen does not need them. */
type Args<Name extends keyof ScreenParams> = undefined extends ScreenParams[Name]
  ? [name: Name, params?: ScreenParams[Name]]
  : [name: Name, params: ScreenParams[Name]]

const rootStack = () => (navigationRef.isReady() ? navigationRef.getRootState() : undefined)

/** The open screens, from the lowest to the top one. The requests above them do not count. */
export const openScreens = (): { key: string; name: string; params?: object }[] =>
  rootStack()?.routes.filter(({ name }) => !isRequestPopup(name)) ?? []

/** Whether a route of this name is open, perhaps beneath others. */
export const isRouteOpen = (name: string | undefined): boolean =>
  openScreens().some(screen => screen.name === name)

/**
 * Whether a route of this name is open for the job with this id, perhaps beneath others. One without a job in its params
 * shows the running one.
 */
export const isOpenFor = (name: string | undefined, id: Id | undefined): boolean =>
  openScreens().some(screen => {
    const { trip }: { trip?: { id?: Id } } = screen.params ?? {}
    return screen.name === name && isSameId(trip?.id ?? id, id)
  })

/** The navigator that knows a route of this name: the root stack, or else one inside it, such as the home drawer. */
function navigatorOf(name: string): Pick<NavigationState, 'key'> | undefined {
  const root = rootStack()
  if (!root || root.routeNames.includes(name)) return root
  const inside = root.routes.map(route => route.state as NavigationState | undefined)
  return inside.findLast(state => state?.routeNames.includes(name))
}

/** For the home drawer, the screen that shows inside it: "Home" or "MainHome". For any other route, the route itself. */
function inDrawer(route: NavigationRoute<ParamListBase, string> | undefined): Route<string> | undefined {
  const { routes, index = 0 } = (route?.name === 'Home' && route.state) || {}
  return (routes?.[index] as Route<string> | undefined) ?? route
}

/**
 * Opens and closes screens, from anywhere in the application. A call does nothing if no mounted navigator knows the
 * route. While a request is open, all changes happen beneath it (`requestsOnTop.ts`).
 */
export const NavigationService = {
  /** Returns to the latest open route of this name, and merges these params into its own. If none is open, opens one. */
  navigate<Name extends keyof ScreenParams>(...[name, params]: Args<Name>): void {
    const target = navigatorOf(name)?.key
    if (!target) return
    navigationRef.dispatch({ ...CommonActions.navigate(name, params, { pop: true, merge: true }), target })
  },

  /** Like `navigate`, but if the route is open already, it starts anew with these params, and loads all again. */
  reopen<Name extends keyof ScreenParams>(...args: Args<Name>): void {
    const [name, params] = args
    const target = rootStack()?.key
    const source = openScreens().findLast(route => route.name === name)?.key
    if (source) navigationRef.dispatch({ ...StackActions.replace(name, params), source, target })
    NavigationService.navigate<Name>(...args)
  },

  /** Opens a route on top, also if one of this name is open already. */
  push<Name extends keyof ScreenParams>(...[name, params]: Args<Name>): void {
    const root = rootStack()
    if (!root?.routeNames.includes(name)) return
    navigationRef.dispatch({ ...StackActions.push(name, params), target: root.key })
  },

  /** Closes the route that shows, and opens this one in its place. */
  replace<Name extends keyof ScreenParams>(...[name, params]: Args<Name>): void {
    const root = rootStack()
    if (!root?.routeNames.includes(name)) return
    navigationRef.dispatch({ ...StackActions.replace(name, params), target: root.key })
  },

  /**
   * Closes all screens and opens this one. "MainHome" only replaces the screen inside the home drawer. When the home or
   * the introduction first opens after a reload, the forms that the driver had open before are opened above it. A
   * request closes only other requests.
   */
  reset<Name extends keyof ScreenParams>(...[name, params]: Args<Name>): void {
    const target = navigatorOf(name)?.key
    if (!target) return
    // Do not change the language for a request: the screens beneath it stay as they were drawn.
    if (!isRequestPopup(name)) speak()
    const forms = name === 'Home' || name === 'IntroScreen' ? formsToReopen() : []
    const routes = [{ name, params }, ...forms]
    navigationRef.dispatch({ ...CommonActions.reset({ index: routes.length - 1, routes }), target })
  },

  /** Shows the newer data of a request that is open. */
  renewRequest(before: unknown, body: unknown): void {
    const route = rootStack()?.routes.find(
      ({ name, params }) => isRequestPopup(name) && (params as { body?: unknown })?.body === before,
    )
    if (route) navigationRef.dispatch({ ...CommonActions.setParams({ body }), source: route.key })
  },

  /** Closes all open requests, because the session has ended and nobody can answer them. */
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

  /** Closes the route that shows. It can be used directly as a press handler, and ignores the event. */
  goBack(_event?: unknown): void {
    if (navigationRef.isReady() && navigationRef.canGoBack()) navigationRef.goBack()
  },

  /**
   * Closes this route, also if it lies beneath others. Use it after an `await`: by then another screen may have opened,
   * and `goBack` would close that one.
   */
  close({ key }: { key: string }): void {
    const root = rootStack()
    if (!root?.routes.some(route => route.key === key)) return
    navigationRef.dispatch({ ...StackActions.pop(), source: key, target: root.key })
  },

  /** Whether this route is still open, on top or beneath others. */
  isOpen: ({ key }: { key: string }): boolean => openScreens().some(route => route.key === key),

  /** The route that the driver sees. */
  getRoute: () => inDrawer(rootStack()?.routes.at(-1)),

  /** The screen beneath any requests: the driver returns to it once he has answered them. */
  getScreen: () => inDrawer(rootStack()?.routes.findLast(({ name }) => !isRequestPopup(name))),

  /** Nothing here uses it. Others may know it by this name, so keep it, but do not build on it. */
  navigateFood(screenName: string, params?: object): void {
    NavigationService.navigate('FoodHome', { screenName, params })
  },
}
