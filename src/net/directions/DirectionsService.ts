/*
 * Finds the road between two places, or just its length and time, by way of `AwsUtils`. The
 * session in the store decides whether roads are drawn and whether real-time estimates are wanted.
 * The functions differ in how they fail: `getDirections` answers `undefined`, so that a screen can
 * go on without a line, while `measureRoad` rejects. `getDistance` wraps `measureRoad` and hides
 * the spinner on failure. Times arrive in seconds and leave in minutes.
 */
import type { Coordinates, Degrees, Waypoint } from '#/base/geo'
import type { Id } from '#/base/ids'
import { keepAsker } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { AwsUtils } from '#/platform/AwsUtils'
import { fetchReachability } from '#/platform/reachability'
import { formatDistance } from '#/rules/distances'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

export type DirectionsResult = {
  path: Coordinates[]
  /** Metres. */
  distance: number
  /** Minutes. */
  duration: number
  /**
   * The distance as text to show: 500 metres reads '0.50 km'.
   */
  formattedDistance: string
}

export type DistanceEstimate = {
  /** Metres. */
  estimated_distance: number
  /** Minutes with two decimals; 0 when unknown. */
  estimated_time: string | 0
  formattedDistance: string
}

/**
 * Only an exact 'Y' counts, and without a company's settings the answer is no. It is read anew at
 * each call, so a changed session counts at once.
 */
const isRealtime = () => store.getState().session.company_config?.trip_config.realtime_estimation === 'Y'

/**
 * Used only for the log, where an empty name means that there is no current screen.
 */
const screenName = () => NavigationService.getRoute()?.name ?? ''

/**
 * Takes numbers and text alike: '30.5' gives 30.5. `undefined` becomes the text 'undefined', which
 * is not a number, so the call throws before anything is requested.
 */
function degreesOf(value: Degrees): number {
  const degrees = Number.parseFloat(String(value))
  if (Number.isNaN(degrees)) throw new Error('A place of the road is missing')
  return degrees
}

/** The road from one place to another. `undefined` if the company does not want roads drawn, or if none was found. */
export async function getDirections(
  fromLatitude: number,
  fromLongitude: number,
  toLatitude: number,
  toLongitude: number,
  companyId: Id,
  waypoints: readonly Waypoint[] = [],
): Promise<DirectionsResult | undefined> {
  const { company_config } = store.getState().session
  // Comes before the log and the request, so a company without drawn roads causes neither.
  if (company_config?.trip_config.draw_trip_path !== 'Y') return undefined
  const realTimeEstimation = isRealtime()
  RemoteLogger.i('Lambda Direction Api', {
    event_name: 'Lambda',
    type: 'Direction',
    realTimeEstimation,
    screenName: screenName(),
    company_id: companyId,
  })
  // `JSON.parse` is inside the `try` too, so a road that cannot be read ends like one that was not
  // found.
  try {
    const { path, distance, duration } = await AwsUtils.getDirections(
      fromLatitude,
      fromLongitude,
      toLatitude,
      toLongitude,
      String(companyId),
      !realTimeEstimation,
      waypoints,
    )
    return {
      path: JSON.parse(path),
      distance,
      duration: duration / 60,
      formattedDistance: formatDistance(distance),
    }
  } catch (error) {
    console.log('No road was found', error)
    return undefined
  }
}

type Road = Record<'pickup_latitude' | 'pickup_longitude' | 'dropoff_latitude' | 'dropoff_longitude', Degrees>

/** The distance by road, and the time that it takes. Rejects if they cannot be found out. */
export async function measureRoad(road: Road, forceRealtime = false): Promise<DistanceEstimate> {
  const { isConnected } = await fetchReachability()
  if (!isConnected) throw new Error('There is no connection')
  // The argument can only switch real time on; `false` leaves the choice to the company.
  const realTimeEstimation = forceRealtime || isRealtime()
  const body = await AwsUtils.getDistance(
    degreesOf(road.pickup_latitude),
    degreesOf(road.pickup_longitude),
    degreesOf(road.dropoff_latitude),
    degreesOf(road.dropoff_longitude),
    String(store.getState().session.company?.company_id || 1),
    !realTimeEstimation,
  )
  // Written after the answer, because it includes it. A failed measurement leaves no such entry,
  // unlike in `getDirections`, which logs before asking.
  RemoteLogger.i('Lambda Distance Api', {
    event_name: 'Lambda',
    type: 'Distance',
    body,
    realTimeEstimation,
    screenName: screenName(),
  })
  const { estimated_distance, estimated_time } = body
  // 100 seconds become (100 / 60).toFixed(2), the text '1.67'. A missing or zero time gives the
  // number 0 and not '0.00', which would count as true in a condition.
  return {
    estimated_distance: estimated_distance || 0,
    estimated_time: estimated_time ? (estimated_time / 60).toFixed(2) : 0,
    formattedDistance: formatDistance(estimated_distance),
  }
}

/** The same for a driver who waits behind the spinner. If the distance cannot be found out, the spinner is hidden. */
export const getDistance = (...asked: Parameters<typeof measureRoad>): Promise<DistanceEstimate> =>
  keepAsker(measureRoad(...asked)).catch(error => {
    // Only a failure hides the spinner. After a success it is left to the caller, who also still
    // receives the error.
    ProgressDialog.hide()
    throw error
  })
