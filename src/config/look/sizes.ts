import { screenArea } from '#/platform/screenArea'

/** The application's area. Fixed at load, since the driver may turn the phone. What must fit the screen asks `useWindowDimensions`. */
export const area = screenArea()

// A share of the height alone would swell everything on a long narrow phone.
const reference = Math.min(area.height, 2 * area.width)

/** A length named by its size on a phone of usual height; it grows and shrinks with the screen. */
export const scaled = (step: number): number => (reference * step * 0.135) / 100

/** The same for a side of what is touched: a thumb needs some room, also on a small phone. */
export const touchable = (step: number): number => Math.max(scaled(step), 44)

/** A share of the area's width, in layout units. */
export const wp = (percent: number): number => (area.width * percent) / 100

/** A share of the area's height, in layout units. */
export const hp = (percent: number): number => (area.height * percent) / 100

type Below<End extends number, Found extends number[] = []> = Found['length'] extends End
  ? Found[number]
  : Below<End, [...Found, Found['length']]>

/** The whole numbers from the first to just below the second. */
export type WholeNumbers<From extends number, End extends number> = Exclude<Below<End>, Below<From>>
