import {
  type Coordinates,
  type Degrees,
  isKnownPlace,
  metresBetween,
  placeOf,
  type Waypoint,
} from '#/base/geo'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import type { TripPathRecord } from '#/core/store/TripSlice'
import { pathOf } from '#/live/inHand/roads'
import { getDirectionPath, isOffRoad } from '#/net/directions/getDirectionPath'
import { locationIndexOnEdgeOrPath } from '#/net/directions/locationIndexOnEdgeOrPath'
import { createTurn } from '#/platform/reachability'

/** What remains of the road to the next stop. */
export type Road = {
  path: readonly Coordinates[]
  /** Metres. */
  distance: number
  /** Minutes. */
  time: number
}

export type Stop = {
  latitude: Degrees
  longitude: Degrees
  address?: string
  wayPoints?: readonly Waypoint[]
}

export const noRoad: Road = { path: [], distance: 0, time: 0 }

type Driven = readonly TripPathRecord['path'][number][]

/** Metres from a stop at which a driver has come to it. */
const AT_STOP = 50

/** Milliseconds that somebody needs at least to get in or out. */
const SHORTEST_STOP = 15_000
/** Metres a second. Whoever is slower stands somewhere on the way. */
const SLOWEST = 5

/** The road from where the driver has stood at a place; nothing for one that he has only driven by. */
function roadFrom(place: Coordinates, driven: Driven): Driven | undefined {
  const at = locationIndexOnEdgeOrPath(place, driven, false, true, AT_STOP)
  if (at === -1) return undefined
  const away = driven.findIndex((point, index) => index > at && metresBetween(point, place) > AT_STOP)
  const [before, after] = [driven[at], driven.at(away)]
  if (!before || !after) return undefined
  const standing = after.time - before.time - (metresBetween(before, after) / SLOWEST) * 1000
  if (standing >= SHORTEST_STOP) return driven.slice(at)
  return away === -1 ? undefined : roadFrom(place, driven.slice(away))
}

/** Where the driver still has to stop with the customer aboard: no road leads him back to where they have been. */
export function stopsAhead(
  stops: readonly Waypoint[] = [],
  driven: Driven = pathOf(store.getState().trip.currentTrip)?.path ?? [],
): readonly Waypoint[] {
  const [next, ...others] = stops
  const place = next && placeOf(next.latitude, next.longitude)
  const rest = isKnownPlace(place) ? roadFrom(place, driven) : undefined
  return rest ? stopsAhead(others, rest) : stops
}

/** Keeps the road on the map of an on-trip screen up to date as the driver moves. */
export function createRoad(screen: RouteName, onChange: (road: Road) => void) {
  /**
   * What lies ahead of the road, for to a stop and from there it may lead through the same street; and how far and how long
   * the whole is, by which the time that remains is reckoned: what was last shown is rounded up to a minute.
   */
  let known = noRoad
  /** Each look-up costs. One for the old stop does not hold up the next. */
  let turn = createTurn()

  return {
    /** The driver is led elsewhere: what is known, and what was asked before, leads to the old stop. */
    clear(): void {
      turn = createTurn()
      known = noRoad
      onChange(noRoad)
    },

    /** A road that cannot be found leaves the old one. Beneath another screen it is kept, and shows with the next position. */
    async lead(to: Stop, from = store.getState().session.current_location?.region): Promise<void> {
      if (!from) return
      const course = turn
      const isLookUp = isOffRoad(from, known.path)
      if (isLookUp && !course.take()) return
      const found = await getDirectionPath({
        path: known.path,
        lastLocation: from,
        dropoffLat: to.latitude,
        dropoffLng: to.longitude,
        distance: known.distance,
        time: known.time,
        companyId: store.getState().session.company?.company_id,
        way_points: isLookUp ? stopsAhead(to.wayPoints) : [],
      }).catch(() => undefined)
      if (course !== turn) return
      const { path, drawPath = path, ahead, distance = 0, time = 0 } = found ?? {}
      if (isLookUp && !path?.length) return course.fail()
      if (!drawPath?.length) return
      if (path) {
        course.succeed()
        known = { path, distance, time }
      }
      if (ahead) known = { ...known, path: ahead }
      if (NavigationService.getScreen()?.name === screen) onChange({ path: drawPath, distance, time })
    },
  }
}
