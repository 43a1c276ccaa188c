import {
  CardStyleInterpolators,
  type StackCardInterpolationProps,
  type StackNavigationOptions,
  type StackScreenProps,
} from '@react-navigation/stack'
import type { FunctionComponent } from 'react'
import { Animated } from 'react-native'
import type { RouteName, RouteParams } from '#/core/navigation/RouteParams'

type Look = Pick<
  StackNavigationOptions,
  'gestureEnabled' | 'animation' | 'presentation' | 'cardStyleInterpolator'
> & {
  /** Params that the route has from the start: the pending request's, or those of the notification that was tapped. */
  startsWith?: 'request' | 'notification'
  /** Tells apart what may be open more than once: another one opens above, and keeps what the driver has typed below. */
  getId?: (route: { params?: object }) => string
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

/** The part of its width from which a screen slides in. */
const START = 0.3

/** Slides out the whole way, but in from near: the first frame already shows the driver what he pressed for. */
function slideFromNear({ current, closing, ...place }: StackCardInterpolationProps) {
  const { multiply, subtract } = Animated
  const way = closing.interpolate({ inputRange: [0, 1], outputRange: [START, 1] })
  const progress = subtract(1, multiply(subtract(1, current.progress), way))
  return CardStyleInterpolators.forHorizontalIOS({ ...place, closing, current: { progress } })
}

export const slide = { animation: 'slide_from_right', cardStyleInterpolator: slideFromNear } as const
export const modal = { presentation: 'modal', animation: 'slide_from_bottom' } as const
/** A request opens at once, and no swipe puts it away. */
export const request = { startsWith: 'request', animation: 'none', ...noGesture } as const
export const notification = { startsWith: 'notification' } as const
export const inMenu = { isInMenu: true } as const
