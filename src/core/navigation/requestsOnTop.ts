import {
  type NavigationAction,
  type ParamListBase,
  type PartialState,
  type Router,
  type RouterConfigOptions,
  StackActions,
  type StackNavigationState,
} from '@react-navigation/native'
import { isReminder, isRequestPopup } from './jobRoutes'

type State = StackNavigationState<ParamListBase>
const isRequest = ({ name }: { name: string }) => isRequestPopup(name)

/** The route that an action opens, if any. */
function openedBy({ payload = {} }: NavigationAction): { name?: string; params?: object } {
  const { routes, ...route } = payload as { routes?: { name: string }[]; name?: string; params?: object }
  return routes?.at(-1) ?? route
}

const withRoutes = (state: State, routes: State['routes']): State => ({
  ...state,
  routes,
  index: routes.length - 1,
})

const screensOf = (state: State) =>
  withRoutes(
    state,
    state.routes.filter(route => !isRequest(route)),
  )

const underRequests = (screens: State, { key, routes }: State) =>
  withRoutes({ ...screens, key }, [...screens.routes, ...routes.filter(isRequest)])

/** Moves a newly opened reminder beneath all open requests. So the request that the driver is reading stays on top. */
function withReminderBeneath(state: State): State {
  const opened = state.routes.at(-1)
  if (!isReminder(opened?.name)) return state
  const others = state.routes.filter(route => route !== opened)
  const place = others.findIndex(isRequest)
  return place < 0 ? state : withRoutes(state, others.toSpliced(place, 0, opened as (typeof others)[0]))
}

/**
 * Keeps requests above all screens until the driver has answered them. Meanwhile a reply, a timer or an event may open,
 * replace or close screens. That happens beneath the requests, and the driver sees it once he has answered.
 */
export function requestsOnTop<Action extends NavigationAction>(
  stack: Router<State, Action>,
): Partial<Router<State, Action>> {
  /** Completes a partial state. The navigator would do so only when it draws, and the request may close before that. */
  const complete = (next: State | PartialState<State>, options: RouterConfigOptions) =>
    next.stale === false ? next : stack.getRehydratedState(next, options)

  return {
    getStateForAction(state, action, options) {
      const { routes } = state
      const source = routes.find(({ key }) => key === action.source)
      const isOwn = !!source && isRequest(source)
      // Close the request here: the stack itself refuses to close its lowest route, and the request may be that one.
      if (isOwn && action.type === 'POP' && routes.length > 1)
        return withRoutes(
          state,
          routes.filter(route => route !== source),
        )

      const { name, params } = openedBy(action)
      // A reset to a request closes the other requests, but no screens and no reminders.
      if (action.type === 'RESET' && isRequestPopup(name)) {
        const next = stack.getStateForAction(state, action, options)
        const rest = routes.filter(route => !isRequest(route) || isReminder(route.name))
        return next && underRequests(withRoutes(state, rest), complete(next, options))
      }
      if (isRequestPopup(name)) {
        const next = stack.getStateForAction(state, action, options)
        return next && withReminderBeneath(complete(next, options))
      }
      if (isOwn || !routes.some(isRequest) || 'closesRequests' in action)
        return stack.getStateForAction(state, action, options)

      const screens = screensOf(state)
      // If there is no screen beneath the requests, there is none to return to or to replace. So the route is opened.
      const opens = screens.routes.length === 0 && name && action.type !== 'RESET'
      const what = opens ? (StackActions.push(name, params) as NavigationAction as Action) : action
      const next = stack.getStateForAction(screens, what, options)
      return next && underRequests(complete(next, options), state)
    },
    getStateForRouteFocus: (state, key) =>
      underRequests(stack.getStateForRouteFocus(screensOf(state), key), state),
  }
}
