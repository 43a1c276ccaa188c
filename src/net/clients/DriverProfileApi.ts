import { type Id, isSameId } from '#/base/ids'
import { A_MOMENT, within } from '#/base/within'
import type { UserRecord } from '#/core/records/driver'
import { setSessionField, store } from '#/core/store/store'
import { untilAnswered } from '#/net/needs'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { answerOf, orNothing } from '#/net/request/answerOf'
import { byReading } from '#/net/request/findOut'
import type { OnApiError } from '#/net/request/judge'
import {
  AROUND,
  byPhone,
  data,
  everything,
  messageAndCode,
  nothing,
  operation,
  params,
  path,
  promised,
} from '#/net/request/operation'
import { holds, withoutPassword } from './fields'

export type DriverDetail = { gender?: string; address?: string }

export type VehicleRecord = {
  vehicle_type_id?: Id
  vehicle_type_name?: string
  brand_name?: string
  model_name?: string
  number_plate?: string
  color?: string
  image?: string
}

/** The fields to change in the record of the user whose id is `_path`. */
type UserChange = {
  _path: Id
  user_type?: number | string
  first_name?: string
  last_name?: string
  email?: string
  address?: string
  gender?: 'M' | 'F' | ''
  image?: string
  dial_code?: string
  phone_number?: string
  language?: Id
  chat_id?: string
  is_deleted?: 1
  device_id?: string
  device_info?: string
  device_type?: 'A' | 'I'
}

const profile = {
  method: 'get',
  endPoint: ApiEndpoints.GET_DRIVER_USER,
  baseUrl: ApiEndpoints.BASE_URL_AUTH,
  send: path,
  answer: (reply: { user: UserRecord }) => ({ ...reply, user: withoutPassword(reply.user) }),
} as const

/** Reads the user's record to find out whether a change was made although its reply was lost. */
const findChange = byReading(
  profile,
  ({ _path }: UserChange) => _path,
  ({ user }, { _path, ...change }) => holds(user, change) && user,
)

const change = {
  method: 'put',
  endPoint: ApiEndpoints.API_AUTH_REGISTER_DRIVER,
  baseUrl: ApiEndpoints.BASE_URL_AUTH,
  send: params<UserChange>,
  /** Some servers do not send the record back. */
  answer: (reply?: { user?: UserRecord }) => reply?.user && withoutPassword(reply.user),
} as const

type Assigned = { vehicle_id?: Id }

export const assignedVehicle = {
  method: 'get',
  endPoint: ApiEndpoints.GET_DRIVER_ASSIGNED_VEHICLE,
  baseUrl: ApiEndpoints.BASE_URL_VEHICLE,
  send: path,
  answer: data<Assigned | undefined>,
} as const

const vehicleDetail = {
  method: 'get',
  endPoint: ApiEndpoints.GET_DRIVER_VEHICLE_DETAIL,
  baseUrl: ApiEndpoints.BASE_URL_VEHICLE,
  send: path,
  answer: data<VehicleRecord>,
  toast: 'code',
} as const

const askAssignedVehicle = operation({ ...assignedVehicle, failure: everything, toast: 'message' })
/** The same in the background: the driver sees no failure. */
const findAssignedVehicle = promised(assignedVehicle)
/** Like `getVehicleDetail`, but it leaves the spinner as it is. The driver sees a failure here too. */
const findVehicleDetail = promised(vehicleDetail)

const askToken = operation({
  method: 'get',
  endPoint: ApiEndpoints.API_AUTH_GENERATE_TOKEN,
  baseUrl: ApiEndpoints.BASE_URL_AUTH,
  send: (userId: Id) => ({ user_id: userId }),
  answer: data<{ key?: string }>,
  failure: everything,
})

/** Whether this driver is still signed in. If not, a late reply must not give his vehicle to the next driver. */
const isSignedIn = (driver: UserRecord | undefined) => isSameId(store.getState().session.user?.id, driver?.id)

/**
 * Keeps the vehicle in the session. The known vehicle type is dropped, even if the vehicle is the same, because the
 * company may have changed it. The type is looked up again when it is needed.
 */
function keepVehicle(driver: UserRecord, { vehicle_id }: Assigned = {}): void {
  if (!isSignedIn(driver)) return
  store.dispatch(setSessionField('vehicle_type_id', undefined))
  store.dispatch(setSessionField('vehicle_id', vehicle_id))
}

/** The driver's record, his vehicle and its type. */
export const DriverProfileApi = {
  getUserProfileAPI: operation({
    ...profile,
    failure: nothing,
    toast: 'message',
    spinner: ['hidden on success'],
  }),

  getUserProfileAPIPromise: promised(profile),

  getDriverDetail: operation({
    method: 'get',
    endPoint: ApiEndpoints.GET_DRIVER_DETAIL,
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    send: path,
    answer: data<DriverDetail>,
    failure: everything,
    toast: 'message',
  }),

  /**
   * Asks for the driver's vehicle. Each answer is kept in the session, because the company may have given him another
   * vehicle since the last answer.
   */
  getAssignedVehicle(
    id: Id | undefined,
    onSuccess: (vehicle: Assigned | undefined) => void,
    onError?: OnApiError,
  ): void {
    const keep = (vehicle: Assigned | undefined) => {
      keepVehicle({ id }, vehicle)
      onSuccess(vehicle)
    }
    if (id) askAssignedVehicle(id, keep, onError)
    else onError?.('')
  },

  /**
   * The driver's vehicle, if he has one. The server is asked only if the session has none yet, or with `force`. Rejects
   * if no answer comes.
   */
  async getAssignedVehicleId(force = false): Promise<Id | undefined> {
    const { vehicle_id, user } = store.getState().session
    if (vehicle_id && !force) return vehicle_id
    const { id } = user ?? {}
    if (!id) return undefined
    const vehicle = await orNothing(
      answerOf<Assigned | undefined>((...callbacks) => DriverProfileApi.getAssignedVehicle(id, ...callbacks)),
    )
    return isSignedIn(user) ? vehicle?.vehicle_id : undefined
  },

  /** Updates the driver's vehicle in the session, in the background. */
  async refreshVehicle(id: Id): Promise<void> {
    keepVehicle({ id }, await orNothing(findAssignedVehicle(id)))
  },

  getVehicleDetail: promised({ ...vehicleDetail, spinner: ['hidden on success'] }),

  getVehicleTypeDetail: operation({
    method: 'get',
    endPoint: ApiEndpoints.GET_DRIVER_VEHICLE_TYPE_DETAIL,
    baseUrl: ApiEndpoints.BASE_URL_VEHICLE,
    send: path,
    answer: data<{ type?: string }>,
    failure: nothing,
    toast: 'code',
  }),

  /** The type of vehicle that the driver uses for a service, if he has one. Rejects if no answer comes. */
  async getAssignedVehicleTypeId(serviceTypeId?: number): Promise<Id | undefined> {
    const { activeServices, vehicle_type_id, user } = store.getState().session
    const service = activeServices?.find(({ service_type_id }) => isSameId(service_type_id, serviceTypeId))
    if (service?.primary_vehicle_type_id) return service.primary_vehicle_type_id
    if (vehicle_type_id) return vehicle_type_id
    const vehicleId = await DriverProfileApi.getAssignedVehicleId()
    if (!vehicleId) return undefined
    const vehicle = await orNothing(findVehicleDetail(vehicleId))
    if (!vehicle || !isSignedIn(user)) return undefined
    store.dispatch(setSessionField('vehicle_type_id', vehicle.vehicle_type_id))
    return vehicle.vehicle_type_id
  },

  /**
   * Like `updateDriverApi`, but in the background: it shows no spinner, and does not find out what became of a request
   * whose reply was lost.
   */
  changeInBackground: promised({ ...change, ...byPhone }),

  /**
   * The operator to name when the driver accepts a job, if he has one. If the server has not told it yet, this waits
   * only a moment: a late answer must not cost the driver the job.
   */
  async getOperatorId(): Promise<Id | undefined> {
    await within(A_MOMENT, untilAnswered('operator'))
    return store.getState().session.user?.operator_id
  },

  updateDriverApi: operation({
    ...change,
    /**
     * If the reply is lost, the server is asked only about a new phone number and about a deleted account. Any other
     * change the driver can simply repeat.
     */
    findOut(given, onDone, onNotDone, onNoAnswer) {
      const [{ phone_number, is_deleted }] = given
      if (phone_number || is_deleted) findChange(given, onDone, onNotDone, onNoAnswer)
      else onNotDone()
    },
    failure: messageAndCode,
    spinner: AROUND,
  }),

  getToken(userId: Id, onSuccess?: () => void, onError?: OnApiError) {
    const keep = ({ key }: { key?: string }) => {
      if (!key) return onError?.('Token not found')
      store.dispatch(setSessionField('token', `Token ${key}`))
      onSuccess?.()
    }
    return askToken(userId, keep, onError)
  },
}
