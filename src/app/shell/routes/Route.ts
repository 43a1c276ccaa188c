import type { StackNavigationOptions, StackScreenProps } from '@react-navigation/stack'
import type { FunctionComponent } from 'react'
import type { RouteName, RouteParams } from '#/app/core/navigation/RouteParams'

type Look = Pick<StackNavigationOptions, 'gestureEnabled' | 'animation' | 'presentation'> & {
  /** Params that the route has from the start: the pending request's, or those of the notification that was tapped. */
  startsWith?: 'request' | 'notification'
}

/** Any row of the table. */
export type Route = Look & { screen: FunctionComponent<never> }

/** One area's rows: one for each of its routes, with a screen that takes that route's params. */
export type Routes<Params> = {
  readonly [Name in keyof Params & RouteName]: Look & {
    screen: FunctionComponent<StackScreenProps<RouteParams, Name>> | FunctionComponent<object>
  }
}

export const noGesture = { gestureEnabled: false } as const
export const slide = { animation: 'slide_from_right' } as const
export const modal = { presentation: 'modal', animation: 'slide_from_bottom' } as const
/** A request opens at once, and no swipe puts it away. */
export const request = { startsWith: 'request', animation: 'none', ...noGesture } as const
export const notification = { startsWith: 'notification' } as const
export const inMenu = { isInMenu: true } as const
