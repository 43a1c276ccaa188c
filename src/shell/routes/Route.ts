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
  /** Gives the route its first params: those of the pending request, or of the notification that was tapped. */
  startsWith?: 'request' | 'notification'
  /**
   * For a screen that may be open more than once: with another id it opens above the first, which keeps what the driver
   * has typed.
   */
  getId?: (route: { params?: object }) => string
}

/** Any row of the table. */
export type Route = Look & { screen: FunctionComponent<never> }

/** The table of one area, with a row for each route. Its screen must take that route's params. */
export type Routes<Params> = {
  readonly [Name in keyof Params & RouteName]: Look & {
    screen: FunctionComponent<StackScreenProps<RouteParams, Name>> | FunctionComponent<object>
  }
}

export const noGesture = { gestureEnabled: false } as const

/** How far from its place a screen begins to slide in, as a part of its width. */
const START = 0.3

/**
 * A screen slides out all the way, but slides in from close by, so that the driver sees at once what he has pressed
 * for.
 */
function slideFromNear({ current, closing, ...place }: StackCardInterpolationProps) {
  const { multiply, subtract } = Animated
  const way = closing.interpolate({ inputRange: [0, 1], outputRange: [START, 1] })
  const progress = subtract(1, multiply(subtract(1, current.progress), way))
  return CardStyleInterpolators.forHorizontalIOS({ ...place, closing, current: { progress } })
}

export const slide = { animation: 'slide_from_right', cardStyleInterpolator: slideFromNear } as const
export const modal = { presentation: 'modal', animation: 'slide_from_bottom' } as const
/** A request opens without an animation, and cannot be swiped away. */
export const request = { startsWith: 'request', animation: 'none', ...noGesture } as const
export const notification = { startsWith: 'notification' } as const
export const inMenu = { isInMenu: true } as const
