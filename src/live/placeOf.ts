import type { Coordinates } from '#/app/store/SessionRecord'

type Degrees = number | string | null | undefined

const isKnown = (degrees: Degrees) => degrees !== undefined && degrees !== null && degrees !== ''

/** A place of a job; the server writes some coordinates as text, and leaves out what was not chosen. */
export const placeOf = (latitude: Degrees, longitude: Degrees): Coordinates | undefined =>
  isKnown(latitude) && isKnown(longitude)
    ? { latitude: Number(latitude), longitude: Number(longitude) }
    : undefined
