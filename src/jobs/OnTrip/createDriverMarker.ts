import type { Coordinates } from '#/base/geo'
import { headingTo, isKnownPlace, metresBetween } from '#/base/geo'
import { store } from '#/core/store/store'
import { createMovingPlace } from '#/ui/MyMap/createMovingPlace'

/** Metres. The positions of a car that stands wander about it, and would spin it. */
const SHORTEST_MOVE = 5

/** The driver's own car on the map of an on-trip screen. It points where it drives. */
export function createDriverMarker() {
  let behind = store.getState().session.current_location?.region
  const place = createMovingPlace(behind)
  return {
    place,
    moveTo(fix: Coordinates): void {
      if (!isKnownPlace(behind)) {
        behind = fix
        place.glideTo(fix, 0)
        return
      }
      const hasMoved = metresBetween(behind, fix) >= SHORTEST_MOVE
      place.glideTo(fix, hasMoved ? headingTo(behind, fix) : undefined)
      if (hasMoved) behind = fix
    },
  }
}
