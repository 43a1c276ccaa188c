import type { Coordinates } from '#/app/store/SessionRecord'
import { store } from '#/app/store/store'
import { createMovingPlace } from '#/ui/MyMap/createMovingPlace'
import { isKnownPlace } from '#/ui/MyMap/isKnownPlace'
import { headingTo } from './headingTo'

/** The driver's own car on the map of an on-trip screen. It points away from where the screen opened. */
export function createDriverMarker() {
  const start = store.getState().session.current_location?.region
  const place = createMovingPlace(start)
  return {
    place,
    moveTo(fix: Coordinates): void {
      place.glideTo(fix, isKnownPlace(start) ? headingTo(start, fix) : 0)
    },
  }
}
