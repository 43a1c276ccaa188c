import type { Coordinates } from '#/base/geo'
import { type Id, isSameId } from '#/base/ids'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { Images } from '#/config/look/Images'
import type { SavedPlace } from '#/core/navigation/params/home'
import { store } from '#/core/store/store'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { byReading } from '#/net/request/findOut'
import {
  data,
  everything,
  messageAndCode,
  operation,
  params,
  path,
  silent,
  toasted,
} from '#/net/request/operation'
import { Strings } from '#/strings/Strings'
import { DriverVehicleApi } from './DriverVehicleApi'

/** The job that the server has as running. Without an id there is none. */
export type ActiveRide = { id?: Id; type?: Numeric }

/** The driver's figures for one service. */
export type DashboardFigures = {
  today_section: { total_trip: Numeric; total_revenue: Numeric; hours_online?: Numeric }
  profile_section?: {
    acceptance_ratio: Numeric
    average_rating: Numeric
    cancellation_ratio: Numeric
  }
}

/** A pickup queue as the server lists it. */
export type ListedQueue = {
  queue_id: Id
  title: string
  /** -1 if the queue takes every vehicle type. */
  vehicle_type_id?: Id
  /** "latitude,longitude" of each corner, separated by "|". */
  geofence: string
}

/** A driver's place in a queue. */
export type QueuePlace = { queue_id?: Id; driver_id?: Id; company_id?: Id; vehicle_type_id?: Id }

/** The signed-in driver's place in the queue that he has joined. */
export function ownQueuePlace(): QueuePlace {
  const { queue_id, queue_vehicle_type, user, company } = store.getState().session
  return {
    queue_id,
    driver_id: user?.id,
    company_id: company?.company_id,
    vehicle_type_id: queue_vehicle_type,
  }
}

/** The same, or nothing if he is in no queue. */
export const placeInQueue = (): QueuePlace | undefined =>
  store.getState().session.is_in_queue ? ownQueuePlace() : undefined

/** The server writes some coordinates as texts. */
export type ListedPoint = { latitude: Numeric; longitude: Numeric }

type ListedPlace = Omit<SavedPlace, 'type' | 'name' | 'icon'> & { type: Numeric }

type PlaceChange = Coordinates & { type: number; location: string }

const queues = { ...toasted, baseUrl: ApiEndpoints.BASE_URL_QUEUE } as const

const places = {
  ...toasted,
  endPoint: ApiEndpoints.API_GET_FAVORITE_LOCATIONS,
  baseUrl: ApiEndpoints.BASE_URL_PASSENGER,
} as const

const placeList = {
  ...places,
  method: 'get',
  send: path,
  answer: (reply: { location: ListedPlace[] }) => ({
    ...reply,
    location: reply.location
      .map(
        (place): SavedPlace => ({
          ...place,
          type: Number(place.type),
          name: Strings.Other,
          icon: Images.ic_PickUpGreenIcon,
        }),
      )
      .toSorted((one, other) => one.type - other.type),
  }),
} as const

const activeRide = {
  method: 'get',
  endPoint: ApiEndpoints.GET_ACTIVE_RIDES,
  baseUrl: ApiEndpoints.BASE_URL_DRIVER,
  send: params<{ driver_id: Id }>,
  answer: data<ActiveRide | undefined>,
} as const

const queueNumber = {
  ...queues,
  method: 'get',
  endPoint: ApiEndpoints.GET_QUEUE_NUMBER,
  send: params<QueuePlace>,
  answer: data<{ sequance_number: Numeric } | undefined>,
} as const

/** The data for the home of a driver who is online. */
export const DashboardApi = {
  getDashboardSectionAPI: operation({
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.GET_DRIVER_DASHBOARD,
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    send: params<{ driver_id?: Id; service_type_id: number }>,
    answer: data<DashboardFigures | undefined>,
  }),

  getActiveRideAPI: operation({ ...toasted, ...activeRide }),

  /** The same question in the background: a failure is not shown. */
  checkActiveRide: operation({ ...silent, ...activeRide }),

  /**
   * The same question at the start of the application. It gives up after five seconds, so that a slow server does not
   * hold up a driver at work. The next screen starts his live link and asks again.
   */
  findRideAtStart: operation({ ...activeRide, failure: messageAndCode, timeout: 5000 }),

  getQueueListAPI: operation({
    ...queues,
    method: 'get',
    endPoint: ApiEndpoints.GET_QUEUE_LIST,
    send: params<Omit<QueuePlace, 'queue_id'>>,
    answer: data<{ queue_list?: ListedQueue[] } | undefined>,
  }),

  enterInQueueAPI: operation({
    ...queues,
    endPoint: ApiEndpoints.GET_QUEUE_ENTER,
    send: params<QueuePlace>,
    answer: data<{ sequance_number: Numeric } | undefined>,
    findOut: byReading(
      queueNumber,
      place => place,
      reply => Number(reply?.sequance_number) > 0 && reply,
    ),
  }),

  /** 0 or less means that the driver is no longer in the queue. */
  getQueueNoAPI: operation(queueNumber),

  leaveInQueueAPI: operation({
    ...queues,
    endPoint: ApiEndpoints.GET_QUEUE_LEAVE,
    send: params<QueuePlace>,
    answer: data<unknown>,
  }),

  /** The bonus that taxi drivers can earn now. */
  getActiveIncentive: operation({
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.GET_ACTIVE_INCENTIVE,
    baseUrl: ApiEndpoints.BASE_URL_PROMOTION,
    send: (driverId: Id) => ({ driver_id: driverId, service_type: TRIP_TYPE_NORMAL }),
    answer: data<unknown>,
  }),

  getFavLocations: operation({ ...placeList, toast: undefined }),

  /** `_path` is the driver. */
  updateFavLocation: operation({
    ...places,
    method: 'put',
    send: params<PlaceChange & { _path: Id; location_id: Id }>,
    answer: data<unknown>,
    spinner: ['shown', 'hidden after success', 'hidden on failure'],
  }),

  addFavLocation: operation({
    ...places,
    send: params<PlaceChange & { user_id: string }>,
    answer: data<unknown>,
    findOut: byReading(
      placeList,
      ({ user_id }) => user_id,
      (saved, { location }) => saved.location.some(({ address }) => address === location),
    ),
  }),

  /** `_path` is the driver. */
  deleteFavLocation: operation({
    ...places,
    method: 'delete',
    send: params<{ _path: Id; location_id: Id }>,
    answer: data<unknown>,
    findOut: byReading(
      placeList,
      ({ _path }) => _path,
      ({ location }, { location_id }) => !location.some(({ id }) => isSameId(id, location_id)),
    ),
    refusesRepeats: true,
  }),

  /** The pricing zones, if they have changed since `last_updated_at`. */
  getZoneData: operation({
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.API_USER_ZONE_DATA,
    baseUrl: ApiEndpoints.BASE_URL_TRIP_NEW,
    send: params<{ last_updated_at: Id }>,
    answer: data<
      { last_updated_at?: Id; zone?: { zone_id: Id; geofence_area: ListedPoint[] }[] } | undefined
    >,
  }),

  getSurgeLocation: operation({
    method: 'get',
    endPoint: ApiEndpoints.API_USER_SURGE_DATA,
    baseUrl: ApiEndpoints.BASE_URL_SURGE,
    send: params<{ company_id?: Id; vehicle_type?: Id }>,
    answer: data<{ SurgeLocation?: { geofence: ListedPoint[] }[] } | undefined>,
    failure: everything,
  }),

  getDriverVehicleList: DriverVehicleApi.getDriverVehicleList,
}
