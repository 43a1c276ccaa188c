import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type { SetDestinationRecord } from '#/core/store/SessionRecord'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, messageAndCode, messageOnly, operation, params, path, toasted } from '#/net/request/operation'

/** What the server adds to a destination that it has taken. */
export type SetAnswer = Pick<SetDestinationRecord, 'id' | 'date' | 'created_date'>

const drivers = { baseUrl: ApiEndpoints.BASE_URL_DRIVER } as const

/** The place towards which a taxi driver wants requests. */
export const setDestinationApi = {
  /** Takes the driver's id. `remaining` is how many more times he may set a destination today. */
  checkDestinationRemain: operation({
    ...drivers,
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.GET_SET_DESTINATION,
    send: path,
    answer: data<{ destination?: SetDestinationRecord; remaining?: Numeric } | undefined>,
  }),

  setDestination: operation({
    ...drivers,
    endPoint: ApiEndpoints.SET_DESTINATION,
    /** `date` is in Unix seconds. */
    send: params<Coordinates & { driver_id?: Id; location: string; service_type: number; date: number }>,
    answer: data<SetAnswer | undefined>,
    failure: messageAndCode,
  }),

  removeDestination: operation({
    ...drivers,
    method: 'delete',
    endPoint: ApiEndpoints.SET_DESTINATION,
    send: params<{ destination_id?: Id }>,
    answer: data<unknown>,
    failure: messageOnly,
  }),
}
