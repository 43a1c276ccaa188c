import type { Coordinates } from '#/app/store/SessionRecord'

/** Whether both coordinates are there. Where one is not known, records hold 0, nothing or no number. */
export const isKnownPlace = (place: Partial<Coordinates> | undefined): place is Coordinates =>
  !!place && !!place.latitude && !!place.longitude
