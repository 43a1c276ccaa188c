import { type Id, isId } from '#/base/ids'
import { store } from '#/core/store/store'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { PathIds } from '#/net/request/ApiRequestOptions'
import { byAsking, byReading } from '#/net/request/findOut'
import { AROUND, codeOnly, data, nothing, operation, params } from '#/net/request/operation'

/** A type of vehicle that the driver may offer for a service. */
export type OfferedVehicleType = {
  vehicle_type_id: Id
  title: string
  is_default: 'Y' | 'N'
  is_active: 'Y' | 'N'
}

const ofDriver = (serviceTypeId: Id) => ({
  _path: new PathIds(store.getState().session.user?.id, serviceTypeId),
})

export type StatusChange = {
  /** 1 online, 0 offline. */
  status: 0 | 1
  driver_id?: Id
  /** With status 1: the ids of the chosen services, joined by commas. */
  service_type_id?: string
}

const changedStatus = {
  method: 'post',
  endPoint: ApiEndpoints.GET_DRIVER_CHANGE_STATUS,
  baseUrl: ApiEndpoints.BASE_URL_DRIVER,
  send: params<StatusChange>,
  answer: data<unknown>,
} as const

const typesOfDriver = {
  method: 'get',
  endPoint: ApiEndpoints.GET_DRIVER_VEHICLE_TYPE,
  baseUrl: ApiEndpoints.BASE_URL_DRIVER,
  send: ofDriver,
  answer: data<{ vehicle_type_list: OfferedVehicleType[] }>,
} as const

/**
 * Takes the driver online or offline. If the reply is lost, the same call is sent again, and its reply tells the
 * result.
 */
export const workStatus = {
  ...changedStatus,
  findOut: byAsking(changedStatus, (change: StatusChange) => change),
} as const

/**
 * The ids of the vehicle types that the driver offers, joined by commas. The default type of a service is always among
 * them.
 */
export const offeredTypes = (list: readonly OfferedVehicleType[]): string =>
  list
    .filter(({ is_default, is_active }) => is_default === 'Y' || is_active === 'Y')
    .map(({ vehicle_type_id }) => vehicle_type_id)
    .filter(isId)
    .join()

/** The vehicle types that the driver offers for each service. */
export const DriverVehicleApi = {
  getDriverVehicleList: operation({
    ...typesOfDriver,
    failure: codeOnly,
    toast: 'message',
    spinner: ['shown', 'hidden on failure'],
  }),

  setDriverVehicleType: operation({
    method: 'put',
    endPoint: ApiEndpoints.GET_DRIVER_VEHICLE_TYPE,
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    /** The ids are joined by commas. */
    send: (chosen: { vehicle_type_ids: string }, serviceTypeId: Id) => ({
      ...chosen,
      ...ofDriver(serviceTypeId),
    }),
    answer: data<unknown>,
    findOut: byReading(
      typesOfDriver,
      (_chosen, serviceTypeId) => serviceTypeId,
      ({ vehicle_type_list }, { vehicle_type_ids }) => offeredTypes(vehicle_type_list) === vehicle_type_ids,
    ),
    failure: nothing,
    toast: 'message',
    spinner: AROUND,
  }),

  /** Changes only the status, and leaves the queue and the online time as they are. */
  makeDriverOnlineOffline: operation({ ...workStatus, failure: codeOnly, toast: 'message' }),
}
