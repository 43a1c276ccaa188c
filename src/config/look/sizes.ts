/** Layout units. A window that is less high is no desktop's: it is a phone that lies on its side. */
const WIDEST_PHONE = 500

const isTurned = innerHeight <= WIDEST_PHONE && innerWidth > innerHeight

/**
 * The application's area: the window on a phone, a phone-sized column in a wide window. Fixed at load, and as on an
 * upright phone, since the driver may turn it. What must fit the screen asks `useWindowDimensions`.
 */
export const area = isTurned
  ? { width: innerHeight, height: innerWidth }
  : { width: document.body.clientWidth, height: innerHeight }

// A share of the height alone would swell everything on a long narrow phone.
const reference = Math.min(area.height, 2 * area.width)

/** A length named by its size on a phone of usual height; it grows and shrinks with the screen. */
export const scaled = (step: number): number => (reference * step * 0.135) / 100

/** A share of the area's width, in layout units. */
export const wp = (percent: number): number => (area.width * percent) / 100

/** A share of the area's height, in layout units. */
export const hp = (percent: number): number => (area.height * percent) / 100

type Below<End extends number, Found extends number[] = []> = Found['length'] extends End
  ? Found[number]
  : Below<End, [...Found, Found['length']]>

/** The whole numbers from the first to just below the second. */
export type WholeNumbers<From extends number, End extends number> = Exclude<Below<End>, Below<From>>
