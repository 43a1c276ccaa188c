/** The application's area: the window on a phone, a phone-sized column in a wide window. */
const area = { width: Math.min(innerWidth, 430), height: innerHeight }

/** A share of the area's width, in layout units. */
export const wp = (percent: number): number => (area.width * percent) / 100

/** A share of the area's height, in layout units. */
export const hp = (percent: number): number => (area.height * percent) / 100
