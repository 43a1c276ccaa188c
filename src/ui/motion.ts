import { StyleSheet, type ViewStyle } from 'react-native'
import { device } from '#/platform/device'

export { movesOnce } from '#/platform/elements'

type Frame = Pick<ViewStyle, 'opacity'> & { transform?: string }

export const { isCalm } = device

/**
 * Makes an animation that the browser plays by itself. It stays smooth while the script is busy, and does not depend on
 * the script's timers.
 */
const animate = (milliseconds: number, from: Frame, to: Frame) =>
  ({
    animationDuration: `${milliseconds}ms`,
    animationKeyframes: { from, to },
    animationTimingFunction: 'cubic-bezier(0.2, 0, 0, 1)',
  }) as ViewStyle

/** Ends at once if the driver wants less motion. */
export const play = (milliseconds: number, from: Frame, to: Frame) =>
  animate(isCalm ? 1 : milliseconds, from, to)

export const fadesIn = (milliseconds: number) => play(milliseconds, { opacity: 0 }, { opacity: 1 })

const rise = play(400, { opacity: 0, transform: 'translateY(100%)' }, { opacity: 1, transform: 'none' })

/** Animations. A view plays one when it gets this style. */
export const motion = StyleSheet.create({
  fromBottom: play(250, { transform: 'translateY(100%)' }, { transform: 'none' }),
  toBottom: play(250, { transform: 'none' }, { transform: 'translateY(100%)' }),
  fromTop: play(250, { transform: 'translateY(-100%)' }, { transform: 'none' }),
  toTop: play(250, { transform: 'none' }, { transform: 'translateY(-100%)' }),
  grow: play(200, { transform: 'scale(0.94)' }, { transform: 'none' }),
  rise,
  // A driver who wants less motion must still see that a message is new. So it fades in, but does not move.
  announce: isCalm ? animate(400, { opacity: 0 }, { opacity: 1 }) : rise,
  appear: play(250, { opacity: 0.2, transform: 'scale(0.8)' }, { opacity: 1, transform: 'none' }),
})
