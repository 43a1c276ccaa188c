import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type { SetDestinationRecord } from '#/core/store/SessionRecord'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { byReading } from '#/net/request/findOut'
import { data, messageOnly, operation, params, path, toasted } from '#/net/request/operation'
import { serverTime } from '#/platform/phoneClock'

/** What the server adds to a destination that it has taken. */
export type SetAnswer = Pick<SetDestinationRecord, 'id' | 'date' | 'created_date'>

const drivers = { baseUrl: ApiEndpoints.BASE_URL_DRIVER } as const

/** `remaining` says how many more times the driver can set a destination today. */
const currentDestination = {
  ...drivers,
  ...toasted,
  method: 'get',
  endPoint: ApiEndpoints.GET_SET_DESTINATION,
  send: path,
  answer: data<{ destination?: SetDestinationRecord; remaining?: Numeric } | undefined>,
} as const

/** The place towards which a taxi driver wants requests. */
export const setDestinationApi = {
  /** Takes the driver's id. */
  checkDestinationRemain: operation(currentDestination),

  setDestination: operation({
    ...drivers,
    endPoint: ApiEndpoints.SET_DESTINATION,
    /** `date` is in Unix seconds. */
    send: (place: Coordinates & { driver_id?: Id; location: string; service_type: number }) => ({
      ...place,
      date: serverTime() / 1000,
    }),
    answer: data<SetAnswer | undefined>,
    failure: messageOnly,
    findOut: byReading(
      currentDestination,
      ({ driver_id = '' }) => driver_id,
      (reply, { location }) => reply?.destination?.location === location && reply.destination,
    ),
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
