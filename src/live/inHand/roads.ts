import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { isEndAskedFor, notesOf } from '#/core/store/jobNotes'
import { setTripField, store } from '#/core/store/store'
import type { TripPathRecord } from '#/core/store/TripSlice'
import { phoneTime } from '#/platform/phoneClock'
import { companyUnit } from '#/rules/distances'
import { isLossKnown } from './lastWord'

/** A road that does not tell its job's type may belong to any with that id. */
export const isRoadOf = ({ type, id }: JobName, road: TripPathRecord): boolean =>
  isSameJob({ type: road.type ?? type, id: road.trip_id }, { type, id })

/** The road that the phone has recorded for a job. */
export const pathOf = (job: JobName) => store.getState().trip.tripPath.find(road => isRoadOf(job, road))

export const keepPaths = (paths: TripPathRecord[]) => store.dispatch(setTripField('tripPath', paths))

/** The roads of jobs that are done, as long as the server has not taken them. */
export const unsentRoads = () => store.getState().trip.unsentRoads ?? []

/** Some servers never take any, so only the latest stay. */
const MOST = 20

export const keepUnsentRoads = (roads: TripPathRecord[]) =>
  store.dispatch(setTripField('unsentRoads', roads.slice(-MOST)))

/** Older versions kept only the roads of orders for the server, and told no type. */
export const typeOfUnsent = ({ type = TRIP_TYPE_FOOD_DELIVERY }: TripPathRecord) => type

/** The driven road of a job that is done. What came after the press that has ended it was not driven for the job. */
function roadToEnd(job: JobName): TripPathRecord | undefined {
  const road = pathOf(job)
  const { end } = notesOf(job)
  return road && end ? { ...road, path: road.path.filter(({ time }) => time <= end.time) } : road
}

/** The job is done: its road waits apart until the server has it. */
export function putRoadAside(job: JobName): void {
  const driven = roadToEnd(job)
  const isAside = unsentRoads().some(road => isSameJob({ type: typeOfUnsent(road), id: road.trip_id }, job))
  if (driven && !isAside) keepUnsentRoads([...unsentRoads(), { ...driven, type: job.type }])
}

/**
 * The job is over, and its road goes with it. Where this phone has asked for the end, the server still wants the road,
 * however the end became known; but only who has brought his customer or his load has driven for it.
 */
export function dropPath(job: JobName): void {
  if (!pathOf(job)) return
  if (isEndAskedFor(job) && !isLossKnown(job)) putRoadAside(job)
  keepPaths(store.getState().trip.tripPath.filter(road => !isRoadOf(job, road)))
}

/** The metres and the whole minutes that the phone has measured of a job. */
export function meterOf(job: JobName): { distance: number; time: number } {
  const now = phoneTime()
  const { startTimeStamp } = notesOf(job)
  return {
    distance: (pathOf(job)?.distance ?? 0) * companyUnit().metres,
    time: startTimeStamp ? Math.trunc((now - startTimeStamp) / 60_000) : 0,
  }
}
