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

/** Within so many metres of a stop the driver counts as being there. */
const AT_STOP = 50

/** The milliseconds that it takes at least to get in or out. */
const SHORTEST_STOP = 15_000
/** Metres a second. A driver who is slower than that has stood still on the way. */
const SLOWEST = 5

/** The road that the driver has driven since he stopped at a place. Nothing if he has only passed it. */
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

/** The stops that the driver still has to make with the customer on board. He is not led back to the others. */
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
   * The part of the road that is still ahead, with the distance and the time of the whole road. What is behind must go,
   * since the road may lead to a stop and back through the same street. The time that remains is worked out from that
   * of the whole road, because the time last shown was rounded up to a minute.
   */
  let known = noRoad
  /** Each look-up costs money, so one runs at a time. For a new stop the phone does not wait for the old look-up. */
  let turn = createTurn()

  return {
    /** The driver has a new stop. The known road, and one that is still being looked up, lead to the old stop. */
    clear(): void {
      turn = createTurn()
      known = noRoad
      onChange(noRoad)
    },

    /**
     * Updates the road for a new position. If no road is found, the old one stays. A road that is found while another
     * screen covers the map is kept, and shows with the next position.
     */
    async lead(to: Stop, from = store.getState().session.current_location?.region): Promise<void> {
      if (!from) return
      const ownTurn = turn
      const isLookUp = isOffRoad(from, known.path)
      if (isLookUp && !ownTurn.take()) return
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
      if (ownTurn !== turn) return
      const { path, drawPath = path, ahead, distance = 0, time = 0 } = found ?? {}
      if (isLookUp && !path?.length) return ownTurn.fail()
      if (!drawPath?.length) return
      if (path) {
        ownTurn.succeed()
        known = { path, distance, time }
      }
      if (ahead) known = { ...known, path: ahead }
      if (NavigationService.getScreen()?.name === screen) onChange({ path: drawPath, distance, time })
    },
  }
}
