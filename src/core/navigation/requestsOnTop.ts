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

/** What an action opens, if anything. */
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

/** A reminder that opens waits beneath all that the driver is asked already: what he reads stays before him. */
function withReminderBeneath(state: State): State {
  const opened = state.routes.at(-1)
  if (!isReminder(opened?.name)) return state
  const others = state.routes.filter(route => route !== opened)
  const place = others.findIndex(isRequest)
  return place < 0 ? state : withRoutes(state, others.toSpliced(place, 0, opened as (typeof others)[0]))
}

/**
 * A request lies above all screens until it is answered. Whatever else is opened, replaced or closed meanwhile, by a
 * reply, a timer or an event, changes the screens beneath, and the driver finds it there once he has answered.
 */
export function requestsOnTop<Action extends NavigationAction>(
  stack: Router<State, Action>,
): Partial<Router<State, Action>> {
  /** A half state would count only once it is drawn, and the request itself may close before that. */
  const complete = (next: State | PartialState<State>, options: RouterConfigOptions) =>
    next.stale === false ? next : stack.getRehydratedState(next, options)

  return {
    getStateForAction(state, action, options) {
      const { routes } = state
      const source = routes.find(({ key }) => key === action.source)
      const isOwn = !!source && isRequest(source)
      // The stack never parts with its lowest route, and a request may be just that.
      if (isOwn && action.type === 'POP' && routes.length > 1)
        return withRoutes(
          state,
          routes.filter(route => route !== source),
        )

      const { name, params } = openedBy(action)
      // It takes the place of the other requests, and of no screen or reminder.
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
      // With no screen to return to or to replace, the route can only be opened.
      const opens = screens.routes.length === 0 && name && action.type !== 'RESET'
      const what = opens ? (StackActions.push(name, params) as NavigationAction as Action) : action
      const next = stack.getStateForAction(screens, what, options)
      return next && underRequests(complete(next, options), state)
    },
    getStateForRouteFocus: (state, key) =>
      underRequests(stack.getStateForRouteFocus(screensOf(state), key), state),
  }
}
