import type { Coordinates, Degrees, Waypoint } from '#/base/geo'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { getDirectionPath } from '#/net/directions/getDirectionPath'

/** What remains of the road to the next stop. */
export type Road = {
  path: readonly Coordinates[]
  /** Metres. */
  distance: number
  /** Minutes. */
  time: number
}

export type Stop = { latitude: Degrees; longitude: Degrees; wayPoints?: readonly Waypoint[] }

export const noRoad: Road = { path: [], distance: 0, time: 0 }

/** Keeps the road on the map of an on-trip screen up to date as the driver moves. */
export function createRoad(screen: RouteName, onChange: (road: Road) => void) {
  /** The whole road, by which the time that remains is reckoned: what was last shown is rounded up to a minute. */
  let known = noRoad
  let courses = 0

  return {
    /** The driver is led elsewhere: what is known, and what was asked before, leads to the old stop. */
    clear(): void {
      courses += 1
      known = noRoad
      onChange(noRoad)
    },

    /** A road that cannot be found leaves the old one. */
    async lead(to: Stop, from = store.getState().session.current_location?.region): Promise<void> {
      if (!from) return
      const course = courses
      const found = await getDirectionPath({
        path: known.path,
        lastLocation: from,
        dropoffLat: to.latitude,
        dropoffLng: to.longitude,
        distance: known.distance,
        time: known.time,
        companyId: store.getState().session.company?.company_id,
        way_points: to.wayPoints,
      }).catch(() => undefined)
      if (!found || course !== courses || NavigationService.getScreen()?.name !== screen) return
      const { path, drawPath = path, distance = 0, time = 0 } = found
      if (!drawPath?.length) return
      if (path) known = { path, distance, time }
      onChange({ path: drawPath, distance, time })
    },
  }
}
