import { type Id, isSameId } from '#/base/ids'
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
import { PAGE_SIZE, pageOf } from '#/ui/lists/usePagedList'
import type { Paged } from './jobRows'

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
  /** The field in which the server wants the driver's id. It may refuse a call with other fields. */
  driverField: 'driver_id' | 'user_id'
  /** The server sends the list page by page. Otherwise it sends all jobs at once. */
  isPaged?: true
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
    driverField: 'driver_id',
    isPaged: true,
    names: { list: 'trips', status: 'trip_status', number: 'trip_number', time: 'trip_request_time' },
  },
  [TRIP_TYPE_RENTAL]: {
    baseUrl: ApiEndpoints.BASE_URL_RENTAL,
    endPoint: ApiEndpoints.API_RENTAL_SCHEDULED,
    driverField: 'user_id',
    names: { list: 'upcoming', status: 'status', number: 'trip_number', time: 'trip_request_time' },
  },
  [TRIP_TYPE_PARCEL_DELIVERY]: {
    baseUrl: ApiEndpoints.BASE_URL_PARCEL_DELIVERY,
    endPoint: ApiEndpoints.API_PARCEL_SCHEDULED,
    driverField: 'driver_id',
    isPaged: true,
    names: { list: 'parcels', status: 'parcel_status', number: 'parcel_number', time: 'request_time' },
  },
  [TRIP_TYPE_CARGO]: {
    baseUrl: ApiEndpoints.BASE_URL_CARGO_DELIVERY,
    endPoint: ApiEndpoints.API_CARGO_SCHEDULED,
    driverField: 'driver_id',
    isPaged: true,
    names: { list: 'cargos', status: 'cargo_status', number: 'cargo_number', time: 'request_time' },
  },
  [TRIP_TYPE_FOOD_DELIVERY]: {
    baseUrl: ApiEndpoints.BASE_URL_DELIVERY,
    endPoint: ApiEndpoints.API_DRIVER_CURRENT_ORDER,
    driverField: 'driver_id',
    names: { list: 'current_orders', status: 'delivery_status', number: 'order_number' },
  },
}

type Job = { [field: string]: Id | undefined }
type Reply = (Paged & { [list: string]: Job[] | undefined }) | undefined

function toOwnJob(id: Id, job: Job, names: List['names']): OwnJob {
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

/** Reads the list from this place on, up to the end of the page. */
const pageReader = ({ names, driverField, isPaged, ...list }: List) =>
  promised({
    ...list,
    method: 'get',
    send: (driver: Id, start: number) => ({
      [driverField]: driver,
      ...(isPaged && { start, limit: PAGE_SIZE }),
    }),
    answer(reply: Reply) {
      const { rows, isLast } = pageOf(reply?.[names.list], reply?.is_last)
      // A job without an id is left out: the phone could never find out that it is over.
      const jobs = rows.flatMap(({ id, ...job }) => (id === undefined ? [] : [toOwnJob(id, job, names)]))
      return { jobs, isLast: isLast || !isPaged }
    },
  })

/**
 * The jobs that a driver has accepted and that wait in a list. Asks in the background. Rejects if any page fails, because
 * the jobs on it would seem to be gone.
 */
export async function askOwnJobs(service: Service, driver: Id): Promise<OwnJob[]> {
  const readPage = pageReader(LISTS[service])
  const found: OwnJob[] = []
  for (let start = 0; ; start += PAGE_SIZE) {
    const { jobs, isLast } = await readPage(driver, start)
    const more = jobs.filter(job => !found.some(({ id }) => isSameId(id, job.id)))
    found.push(...more)
    // Some servers send the same page again and again.
    if (isLast || more.length === 0) return found
  }
}
