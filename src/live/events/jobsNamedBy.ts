import type { Id } from '#/base/ids'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, SERVICES } from '#/config/codes/services'
import type { JobNewsName, LiveEventBody } from '#/core/liveEvents'
import type { JobName } from '#/core/store/jobNames'

type JobNews = NonNullable<LiveEventBody<JobNewsName>>

/** Reads the job's id from an event. Each service has its own field for it. */
export const idIn: ByService<(news: JobNews) => Id | undefined> = {
  [TRIP_TYPE_NORMAL]: ({ trip_id }) => trip_id,
  [TRIP_TYPE_RENTAL]: ({ trip_id }) => trip_id,
  [TRIP_TYPE_PARCEL_DELIVERY]: ({ parcel_id }) => parcel_id,
  [TRIP_TYPE_CARGO]: ({ cargo_id }) => cargo_id,
  [TRIP_TYPE_FOOD_DELIVERY]: ({ details }) => details?.id,
}

/** All jobs that an event may mean if it does not say which service it is about. */
export const jobsNamedBy = (news: JobNews): JobName[] =>
  SERVICES.map(type => ({ type, id: idIn[type](news) })).filter(({ id }) => id !== undefined)
