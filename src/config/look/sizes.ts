import { screenArea } from '#/platform/screenArea'

/**
 * The size of the application's area. It is read once and does not change when the driver turns the phone. Use
 * `useWindowDimensions` for a view that must fit the screen as it is now.
 */
export const area = screenArea()

// If only the height counted, everything would be too large on a long narrow phone.
const reference = Math.min(area.height, 2 * area.width)

/** A length that depends on the size of the screen. `step` is the length on a phone of usual height. */
export const scaled = (step: number): number => (reference * step * 0.135) / 100

/**
 * Like `scaled`, for the width or height of something that the driver touches: never less than a thumb needs, also on a
 * small phone.
 */
export const touchable = (step: number): number => Math.max(scaled(step), 44)

/** A share of the area's width, in layout units. */
export const wp = (percent: number): number => (area.width * percent) / 100

/** A share of the area's height, in layout units. */
export const hp = (percent: number): number => (area.height * percent) / 100

type Below<End extends number, Found extends number[] = []> = Found['length'] extends End
  ? Found[number]
  : Below<End, [...Found, Found['length']]>

/** The whole numbers from `From` up to, but not including, `End`. */
export type WholeNumbers<From extends number, End extends number> = Exclude<Below<End>, Below<From>>
