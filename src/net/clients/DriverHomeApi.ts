import dayjs from 'dayjs'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { type HoursReport, OnlineHoursStore, type UncountedHours } from '#/core/hours/OnlineHoursStore'
import type { DriverService } from '#/core/records/driver'
import type { DeliveryServiceArea } from '#/core/records/food'
import { store } from '#/core/store/store'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import {
  codeOnly,
  data,
  messageAndCode,
  messageOnly,
  operation,
  params,
  path,
  promised,
  silent,
  toasted,
} from '#/net/request/operation'
import { serverTime } from '#/platform/phoneClock'
import { formatDateForceEn } from '#/rules/dates'
import { DashboardApi, placeInQueue, type QueuePlace } from './DashboardApi'
import { type StatusChange, workStatus } from './DriverVehicleApi'
import { byNewTrip } from './jobLooks'
import type { Dropoff } from './jobRows'
import type { Pickup, Pricing } from './Pricing'

/** A service as the server lists it. */
type ListedService = Omit<DriverService, 'service_type_id'> & { service_type_id: Numeric }

export type Eligibility = {
  limit_crossed: 'Y' | 'N'
  subscription?: { is_expired: 'Y' | 'N'; is_assigned: 'Y' | 'N' }
}

/** The driver's plan for one service. Without `commission_id` he has none. */
export type AssignedPlan = {
  commission_id?: Id
  /** Unix seconds, -1 for no end. */
  end_date?: Numeric
  auto_renew?: boolean
  num_of_completed_rides?: Numeric
}

export type StreetPickupRequest = Pickup & {
  driver_id?: Id
  surge_multiplier?: Numeric
  surge_flat?: Numeric
  payment_mode: number
  operator_id?: Id
  vehicle_id?: Id
  vehicle_type_id?: Id
  price_type?: Numeric
  est_distance: number
  est_time: number
  pickup_zone_id?: Id
  dropoff_zone_id?: Id
  /** Set for a passenger whom the server knows. The next three are for anybody else. */
  user_id?: Id
  dial_code?: string
  phone_no?: string
  name?: string
}

const drivers = { baseUrl: ApiEndpoints.BASE_URL_DRIVER } as const
const deliveries = { baseUrl: ApiEndpoints.BASE_URL_DELIVERY } as const

const serviceAreas = {
  ...deliveries,
  method: 'get',
  endPoint: ApiEndpoints.GET_DRIVER_SERVICE_AREA,
  send: path,
  answer: data<{ service_area?: DeliveryServiceArea[] } | undefined>,
} as const

/** What the calls about trips share. They show no error themselves, so the caller must tell the driver. */
const trips = { baseUrl: ApiEndpoints.BASE_URL_TRIP_NEW, failure: messageAndCode } as const

/** The server refuses more than this for one day. */
const SECONDS_OF_A_DAY = 86_400

const services = {
  ...drivers,
  method: 'get',
  endPoint: ApiEndpoints.GET_SERVICE_TYPE,
  send: path,
  answer: (reply: { service_type_list?: ListedService[] } | undefined) => ({
    service_type_list: reply?.service_type_list?.map(
      (service): DriverService => ({ ...service, service_type_id: Number(service.service_type_id) }),
    ),
  }),
} as const

const eligibility = {
  ...drivers,
  method: 'get',
  endPoint: ApiEndpoints.CHECK_DRIVER_CHECK_ELIGIBILITY,
  send: params<{ service_type: number; driver_id?: Id }>,
  answer: data<Eligibility | undefined>,
  failure: codeOnly,
} as const

const changeStatus = operation({
  ...workStatus,
  ...toasted,
  failure: messageOnly,
  spinner: ['shown'],
})

const dateOf = (time: number) => formatDateForceEn(time, 'YYYY-MM-DD')

/** Resolves with whether the server has accepted the hours. */
const sendHours = (driver_id: Id | undefined, date: string, seconds: number) =>
  new Promise<boolean>(resolve => {
    DriverHomeApi.updateOnlineHrsApi(
      { driver_id, hours: Math.min(seconds, SECONDS_OF_A_DAY), date },
      () => resolve(true),
      () => resolve(false),
    )
  })

const askHoursOfDay = promised({
  ...drivers,
  method: 'get',
  endPoint: ApiEndpoints.API_EARNING,
  send: (driver_id: Id | undefined, day: number) => ({
    driver_id,
    service_type: TRIP_TYPE_NORMAL,
    start_date: day,
    end_date: dayjs.unix(day).endOf('day').unix(),
  }),
  answer: (totals: { online_hours?: Numeric } | undefined) => Number(totals?.online_hours),
})

/**
 * The server adds up all reports. If the reply to a report was lost, the server may have counted it, and then the same
 * seconds must not be sent again. Only a total that fits to the second proves that it did. In all other cases they are
 * sent, because the driver must not lose his time.
 */
async function withoutBooked(driver: Id | undefined, hours: UncountedHours): Promise<UncountedHours> {
  const { day, seconds, doubt } = hours
  if (!doubt) return hours
  const booked = (await askHoursOfDay(driver, day).catch(() => Number.NaN)) - doubt.counted
  return doubt.sums.includes(booked) ? { ...hours, seconds: seconds - booked } : hours
}

/** After the report, today's hours stay on the phone, because the summaries show them. */
async function reportDay(driver: Id | undefined, hours: UncountedHours): Promise<void> {
  const date = dateOf(hours.day * 1000)
  const isKnown = hours.seconds <= 0 || (await sendHours(driver, date, hours.seconds))
  if (isKnown && date < dateOf(serverTime())) await OnlineHoursStore.deleteOnlineHours(hours)
  else await OnlineHoursStore.updateOnlineHoursIsCalculated(isKnown ? 1 : 0, hours)
}

export const assignedPlan = {
  ...drivers,
  ...toasted,
  method: 'get',
  endPoint: ApiEndpoints.GET_SUBSCRIPTION_ASSIGNED,
  send: params<{ service_type_id: number; driver_id?: Id }>,
  answer: data<AssignedPlan | undefined>,
} as const

/** The services that a driver may work, going online and offline, and his time online. */
export const DriverHomeApi = {
  /** Loads the services that the driver may work. */
  getDashboardAPI: operation({ ...services, ...toasted }),

  /** The same in the background. */
  findServices: operation({ ...services, ...silent }),

  getVehicleAssigned: operation({
    ...drivers,
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.GET_VEHICLE_ASSIGNED,
    send: path,
    answer: data<unknown>,
  }),

  getSubscriptionAssigned: promised(assignedPlan),

  getPartnerSubscriptionAssigned: promised({
    ...deliveries,
    method: 'get',
    endPoint: ApiEndpoints.GET_PARTNER_SUBSCRIPTION_ASSIGNED,
    send: path,
    answer: data<{ current_plan?: { _id: Id } } | undefined>,
    toast: 'message',
  }),

  checkLowBalanceAPI: operation({ ...toasted, ...eligibility }),

  /** The same in the background. */
  findEligibility: operation(eligibility),

  getServiceAreaList: operation({ ...serviceAreas, ...toasted, failure: codeOnly }),

  /** The same in the background. */
  findServiceAreas: promised(serviceAreas),

  getSubscriptionDetail: promised({
    ...drivers,
    method: 'get',
    endPoint: ApiEndpoints.GET_SUBSCRIPTION_DETAIL,
    send: path,
    answer: data<unknown>,
  }),

  /**
   * Leaves the spinner showing, so the caller must hide it in each case. A driver who goes offline also leaves his queue: if
   * the phone forgets that queue before the server has answered, pass his place in it.
   */
  makeDriverOnlineOffline(
    change: StatusChange,
    onSuccess?: () => void,
    onError?: (message: string) => void,
    forgotten?: QueuePlace,
  ) {
    const goOn = () => {
      if (change.status === 0) {
        const place = forgotten ?? placeInQueue()
        if (place) DashboardApi.leaveInQueueAPI(place)
        DriverHomeApi.updateOnlineHrs(true, change.driver_id)
      }
      onSuccess?.()
    }
    return changeStatus(change, goOn, onError)
  },

  /**
   * Tells the server that the driver goes offline, because he is about to be signed out. Resolves when his hours have
   * been reported. It does not wait for the other replies: he is signed out whatever they say.
   */
  async leaveWork(driver_id: Id | undefined): Promise<void> {
    const place = placeInQueue()
    await Promise.all([
      changeStatus({ status: 0, driver_id }),
      place && DashboardApi.leaveInQueueAPI(place),
      DriverHomeApi.updateOnlineHrs(true, driver_id),
    ])
  },

  /**
   * Reports the time online that the server does not know yet, each day under its own date. If the server refuses a
   * day, the next report sends it again. Resolves whatever the outcome, except after a 401.
   */
  async reportOnlineHours(report: HoursReport): Promise<void> {
    const { user, token } = store.getState().session
    const driverId = user?.id ?? report.driverId
    const uncounted = await OnlineHoursStore.getUncountedHours({ ...report, driverId })
    // The driver has signed out since, so the server would refuse his hours. They wait for his next report.
    if (store.getState().session.token !== token) return
    const days = await Promise.all(uncounted.map(hours => withoutBooked(driverId, hours)))
    await Promise.all(days.map(hours => reportDay(driverId, hours)))
  },

  /** Reports all time up to now. */
  updateOnlineHrs: (isGoingOffline: boolean, driverId?: Id): Promise<void> =>
    DriverHomeApi.reportOnlineHours({ isGoingOffline, driverId }),

  updateOnlineHrsApi: operation({
    ...drivers,
    endPoint: ApiEndpoints.API_UPDATE_ONLINE_HOURS,
    /** `hours` are seconds, in spite of the name. `date` is a day such as "2024-12-31". */
    send: params<{ driver_id?: Id; hours: number; date: string }>,
    answer: data<unknown>,
    failure: messageAndCode,
  }),

  /** Starts a trip with a passenger from the street. */
  streetPickupAPI: operation({
    ...trips,
    endPoint: ApiEndpoints.API_TRIP_MANUAL_START,
    send: params<StreetPickupRequest>,
    answer: data<{ id?: Id } | undefined>,
    lookWhenLate: byNewTrip,
  }),

  /** Fails with code 4001 if no trip has this token. */
  tokenBookingAPI: operation({
    ...trips,
    endPoint: ApiEndpoints.API_TRIP_TOKEN_BOOKING,
    send: params<{ driver_id?: Id; vehicle_id?: Id; operator_id?: Id; token: string }>,
    answer: data<{ trip_id?: Id } | undefined>,
    lookWhenLate: byNewTrip,
  }),

  getSurgePricingAPI: operation({
    ...trips,
    method: 'get',
    endPoint: ApiEndpoints.API_TRIP_SURGE_PRICING,
    send: params<Pickup & { user_id?: Id }>,
    answer: data<Pricing>,
  }),

  getPricing: operation({
    ...trips,
    method: 'get',
    endPoint: ApiEndpoints.API_GET_PRICING,
    send: params<
      Partial<Pickup> &
        Partial<Dropoff> & {
          user_id?: Id
          from_zone_id?: Id
          to_zone_id?: Id
          /** JSON text. */
          way_points?: string
        }
    >,
    answer: data<Pricing>,
  }),
}
