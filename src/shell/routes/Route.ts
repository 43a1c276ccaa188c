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
  /**
   * The params that the screen has unless it is opened with others: those of the request that waits for an answer, or
   * of the notification that the driver has tapped.
   */
  startsWith?: 'request' | 'notification'
  /**
   * For a screen that may be open more than once, such as the chats of two jobs. A new id opens a second screen above
   * the first one, which keeps what the driver has typed.
   */
  getId?: (route: { params?: object }) => string
}

/** A row of any of these tables, without a check of the params. */
export type Route = Look & { screen: FunctionComponent<never> }

/**
 * The table of the screens of one area, with a row for each route. The compiler checks that a screen takes the params
 * of its route.
 */
export type Routes<Params> = {
  readonly [Name in keyof Params & RouteName]: Look & {
    screen: FunctionComponent<StackScreenProps<RouteParams, Name>> | FunctionComponent<object>
  }
}

/** The driver cannot swipe the screen away. */
export const noGesture = { gestureEnabled: false } as const

/** A screen that opens begins at this distance from its place, as a part of its width. */
const START = 0.3

/**
 * A screen that closes slides all the way out. One that opens slides in from close by, so that the driver sees at once
 * what he has pressed for.
 */
function slideFromNear({ current, closing, ...place }: StackCardInterpolationProps) {
  const { multiply, subtract } = Animated
  const distance = closing.interpolate({ inputRange: [0, 1], outputRange: [START, 1] })
  const progress = subtract(1, multiply(subtract(1, current.progress), distance))
  return CardStyleInterpolators.forHorizontalIOS({ ...place, closing, current: { progress } })
}

export const slide = { animation: 'slide_from_right', cardStyleInterpolator: slideFromNear } as const
export const modal = { presentation: 'modal', animation: 'slide_from_bottom' } as const

/**
 * Moves nothing, but still follows the progress. The screen beneath a request takes its look from the request. If
 * nothing followed its progress, a screen that is just opening would stop halfway, and stay so after the request.
 */
const stayInPlace = ({ current }: StackCardInterpolationProps) => ({
  cardStyle: { opacity: current.progress.interpolate({ inputRange: [0, 1], outputRange: [1, 1] }) },
})

/** A request opens without an animation, and the driver cannot swipe it away. */
export const request = {
  startsWith: 'request',
  animation: 'none',
  cardStyleInterpolator: stayInPlace,
  ...noGesture,
} as const
export const notification = { startsWith: 'notification' } as const
/** For `onDemand`, not for the row: the side menu leads to this screen. */
export const inMenu = { isInMenu: true } as const
