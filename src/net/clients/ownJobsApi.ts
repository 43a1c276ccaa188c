import type { Id } from '#/base/ids'
import {
  ORDER_STATUS_PICKED_UP,
  STATUS_ACCEPTED,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
  VENDOR_STATUS_READY,
} from '#/config/codes/Constants'
import type { ByService, Service } from '#/config/codes/services'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { promised } from '#/net/request/operation'

/** A job from the driver's own lists. The names are the same for all services. */
type OwnJob = {
  id: Id
  status: number
  /** The driver has not begun it yet. */
  isBooked: boolean
  /** The time for which it is booked, as the service writes it. */
  time?: Id
  /** The number that the driver sees. */
  number?: Id
  /** Only for a food order: it is packed and waits at the vendor's. */
  isReady?: boolean
}

type List = {
  baseUrl: string
  endPoint: string
  /**
   * The reply's name for the list, and for the fields of its jobs. Food orders have no `time`: they are delivered at
   * once, never booked for later.
   */
  names: { list: string; status: string; number: string; time?: string }
}

const LISTS: ByService<List> = {
  [TRIP_TYPE_NORMAL]: {
    baseUrl: ApiEndpoints.BASE_URL_TRIP_NEW,
    endPoint: ApiEndpoints.GET_SCHEDULE_MYJOBS,
    names: { list: 'trips', status: 'trip_status', number: 'trip_number', time: 'trip_request_time' },
  },
  [TRIP_TYPE_RENTAL]: {
    baseUrl: ApiEndpoints.BASE_URL_RENTAL,
    endPoint: ApiEndpoints.API_RENTAL_SCHEDULED,
    names: { list: 'upcoming', status: 'status', number: 'trip_number', time: 'trip_request_time' },
  },
  [TRIP_TYPE_PARCEL_DELIVERY]: {
    baseUrl: ApiEndpoints.BASE_URL_PARCEL_DELIVERY,
    endPoint: ApiEndpoints.API_PARCEL_SCHEDULED,
    names: { list: 'parcels', status: 'parcel_status', number: 'parcel_number', time: 'request_time' },
  },
  [TRIP_TYPE_CARGO]: {
    baseUrl: ApiEndpoints.BASE_URL_CARGO_DELIVERY,
    endPoint: ApiEndpoints.API_CARGO_SCHEDULED,
    names: { list: 'cargos', status: 'cargo_status', number: 'cargo_number', time: 'request_time' },
  },
  [TRIP_TYPE_FOOD_DELIVERY]: {
    baseUrl: ApiEndpoints.BASE_URL_DELIVERY,
    endPoint: ApiEndpoints.API_DRIVER_CURRENT_ORDER,
    names: { list: 'current_orders', status: 'delivery_status', number: 'order_number' },
  },
}

type Reply = { [list: string]: { [field: string]: Id | undefined }[] | undefined } | undefined

function toOwnJob(id: Id, job: { [field: string]: Id | undefined }, names: List['names']): OwnJob {
  const number = job[names.number]
  if (!names.time) {
    const status = Number(job[names.status])
    const isReady = Number(job.vendor_status) === VENDOR_STATUS_READY && status < ORDER_STATUS_PICKED_UP
    return { id, number, status, isBooked: false, isReady }
  }
  // A job without a status is a booking, for most of these lists hold nothing else.
  const status = Number(job[names.status] ?? STATUS_ACCEPTED)
  return { id, number, status, isBooked: status === STATUS_ACCEPTED, time: job[names.time] }
}

/** More jobs than any driver has at a time. */
const LONGEST = 100

const askFor = ({ names, ...list }: List) =>
  promised({
    ...list,
    method: 'get',
    send: (driver: Id) => ({ driver_id: driver, user_id: driver, start: 0, limit: LONGEST }),
    answer: (reply: Reply) =>
      (reply?.[names.list] ?? []).flatMap(({ id, ...job }): OwnJob[] =>
        // A job without an id is left out: the phone could never find out that it is over.
        id === undefined ? [] : [toOwnJob(id, job, names)],
      ),
  })

/** The jobs that a driver has accepted and that wait in a list. Asks in the background. */
export const askOwnJobs = (service: Service, driver: Id): Promise<OwnJob[]> => askFor(LISTS[service])(driver)
