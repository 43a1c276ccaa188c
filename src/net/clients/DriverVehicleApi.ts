import type { Id } from '#/base/ids'
import { store } from '#/core/store/store'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { PathIds } from '#/net/request/ApiRequestOptions'
import { AROUND, data, nothing, operation, params } from '#/net/request/operation'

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

/** The vehicle types that the driver offers for each service. */
export const DriverVehicleApi = {
  getDriverVehicleList: operation({
    method: 'get',
    endPoint: ApiEndpoints.GET_DRIVER_VEHICLE_TYPE,
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    send: ofDriver,
    answer: data<{ vehicle_type_list: OfferedVehicleType[] }>,
    failure: nothing,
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
    failure: nothing,
    toast: 'message',
    spinner: AROUND,
  }),

  /** The status alone: the queue and the online time are left as they are. */
  makeDriverOnlineOffline: operation({
    endPoint: ApiEndpoints.GET_DRIVER_CHANGE_STATUS,
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    send: params<{ status: 0 | 1; driver_id: Id }>,
    answer: data<unknown>,
    failure: nothing,
    toast: 'message',
  }),
}
