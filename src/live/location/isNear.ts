import type { Coordinates } from '#/base/geo'
import { metresBetween } from '#/base/geo'

/** Metres, where the company sets no radius. */
const USUAL_RADIUS = 200

/** Whether the driver has come to a place of his job. */
export const isNear = (position: Coordinates, place: Coordinates | undefined, radius?: number): boolean =>
  !!place && metresBetween(position, place) <= (radius || USUAL_RADIUS)
