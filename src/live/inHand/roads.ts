import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { isRoadOf, isSameJob, type JobName } from '#/core/store/jobNames'
import { isEndAskedFor, notesOf } from '#/core/store/jobNotes'
import { setTripField, store } from '#/core/store/store'
import type { TripPathRecord } from '#/core/store/TripSlice'
import { phoneTime } from '#/platform/phoneClock'
import { companyUnit } from '#/rules/distances'
import { isLossKnown } from './lastWord'

/** The path that the phone has recorded for a job. */
export const pathOf = (job: JobName) => store.getState().trip.tripPath.find(road => isRoadOf(job, road))

export const keepPaths = (paths: TripPathRecord[]) => store.dispatch(setTripField('tripPath', paths))

/** The paths of finished jobs that the server has not received yet. */
export const unsentRoads = () => store.getState().trip.unsentRoads ?? []

/** How many of them are kept at most. Some servers never accept any, so the oldest are dropped. */
const MOST = 20

export const keepUnsentRoads = (roads: TripPathRecord[]) =>
  store.dispatch(setTripField('unsentRoads', roads.slice(-MOST)))

/** The type of the job. It is missing on paths of older versions, which kept only those of food orders. */
export const typeOfUnsent = ({ type = TRIP_TYPE_FOOD_DELIVERY }: TripPathRecord) => type

/** The path of a finished job, up to the moment in which the driver ended it. He did not drive the rest for this job. */
function roadToEnd(job: JobName): TripPathRecord | undefined {
  const road = pathOf(job)
  const { end } = notesOf(job)
  return road && end ? { ...road, path: road.path.filter(({ time }) => time <= end.time) } : road
}

/** The job is finished. Its path is kept until the server has received it. */
export function putRoadAside(job: JobName): void {
  const driven = roadToEnd(job)
  const isAside = unsentRoads().some(road => isSameJob({ type: typeOfUnsent(road), id: road.trip_id }, job))
  if (driven && !isAside) keepUnsentRoads([...unsentRoads(), { ...driven, type: job.type }])
}

/**
 * Deletes the path of a job that is over. If the driver has ended the job on this phone, the path is first kept for the
 * server, no matter how the phone has learnt of the end. A job that he has lost or given back needs no path.
 */
export function dropPath(job: JobName): void {
  if (!pathOf(job)) return
  if (isEndAskedFor(job) && !isLossKnown(job)) putRoadAside(job)
  keepPaths(store.getState().trip.tripPath.filter(road => !isRoadOf(job, road)))
}

/** The metres and the full minutes of a job, as the phone has measured them. */
export function meterOf(job: JobName): { distance: number; time: number } {
  const now = phoneTime()
  const { startTimeStamp } = notesOf(job)
  return {
    distance: (pathOf(job)?.distance ?? 0) * companyUnit().metres,
    time: startTimeStamp ? Math.trunc((now - startTimeStamp) / 60_000) : 0,
  }
}
