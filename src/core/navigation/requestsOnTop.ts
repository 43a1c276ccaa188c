import {
  type NavigationAction,
  type ParamListBase,
  type PartialState,
  type Router,
  StackActions,
  type StackNavigationState,
} from '@react-navigation/native'
import { isRequestPopup } from './jobRoutes'

type State = StackNavigationState<ParamListBase>
type Next = State | PartialState<State> | null

const isRequest = ({ name }: { name: string }) => isRequestPopup(name)

/** What an action opens, if anything. */
function openedBy({ payload = {} }: NavigationAction): { name?: string; params?: object } {
  const { routes, ...route } = payload as { routes?: { name: string }[]; name?: string; params?: object }
  return routes?.at(-1) ?? route
}

/** Lets the stack act on the screens alone, and lays the requests over them again. */
function actBeneath(state: State, act: (screens: State) => Next): Next {
  const screens = state.routes.filter(route => !isRequest(route))
  const next = act({ ...state, routes: screens, index: screens.length - 1 })
  if (!next) return null
  const routes = [...next.routes, ...state.routes.filter(isRequest)]
  return { ...next, routes, index: routes.length - 1 } as Next
}

/**
 * A request lies above all screens until it is answered. Whatever else is opened, replaced or closed meanwhile, by a
 * reply, a timer or an event, changes the screens beneath, and the driver finds it there once he has answered.
 */
export function requestsOnTop<Action extends NavigationAction>(
  stack: Router<State, Action>,
): Partial<Router<State, Action>> {
  return {
    getStateForAction(state, action, options) {
      const { routes } = state
      const source = routes.find(({ key }) => key === action.source)
      const isOwn = !!source && isRequest(source)
      // The stack never parts with its lowest route, and a request may be just that.
      if (isOwn && action.type === 'POP' && routes.length > 1)
        return { ...state, routes: routes.filter(route => route !== source), index: routes.length - 2 }

      const { name, params } = openedBy(action)
      if (isOwn || isRequestPopup(name) || !routes.some(isRequest) || 'closesRequests' in action)
        return stack.getStateForAction(state, action, options)
      return actBeneath(state, screens => {
        // With no screen to return to or to replace, the route can only be opened.
        const opens = screens.routes.length === 0 && name && action.type !== 'RESET'
        const what = opens ? (StackActions.push(name, params) as NavigationAction as Action) : action
        return stack.getStateForAction(screens, what, options)
      })
    },
    getStateForRouteFocus: (state, key) =>
      actBeneath(state, screens => stack.getStateForRouteFocus(screens, key)) as State,
  }
}
