/*
 * Makes the operations that two kinds of delivery share, from a service address, a set of end
 * points and the type of the job's id. Reads start from `read` and reports from `report`, and each
 * operation adds its end point and payload.
 */
import type { Id } from '#/base/ids'
import type { ApiParams, ApiRequestOptions } from '#/net/request/ApiRequestOptions'
import { awaited, data, operation, params, path, silent } from '#/net/request/operation'
import { type Rating, roadPicture, type Toll, tollReport } from './jobRows'

type EndPoints = Record<'acknowledge' | 'tolls' | 'fare' | 'rating' | 'road', ApiRequestOptions['endPoint']>

/** The operations in which parcel and cargo differ only by their addresses and by the name of the job's id. */
export function deliveryOperations<JobId extends ApiParams, Fare>(
  service: Pick<ApiRequestOptions, 'baseUrl'>,
  endPoints: EndPoints,
) {
  // Has no `answer`, so each read must add its own.
  const read = { ...service, ...awaited, method: 'get', send: params<JobId> } as const
  const report = { ...service, answer: data<unknown> }
  // `addToll` and `getTolls` share one end point. `getTolls` takes its 'get' from `read`, so it
  // must not be built on `report`.
  return {
    sendACK: operation({
      ...report,
      ...silent,
      endPoint: endPoints.acknowledge,
      send: params<JobId & { driver_id: Id }>,
    }),
    addToll: operation({ ...report, ...tollReport, endPoint: endPoints.tolls, send: params<JobId & Toll> }),
    getTolls: operation({ ...read, endPoint: endPoints.tolls, answer: data<{ tolls: unknown[] }> }),
    getTripFare: operation({ ...read, endPoint: endPoints.fare, answer: data<{ fare?: Fare } | undefined> }),
    addRating: operation({ ...report, ...awaited, endPoint: endPoints.rating, send: params<JobId & Rating> }),
    getTripImage: roadPicture({ ...service, endPoint: endPoints.road, send: path }),
  }
}
