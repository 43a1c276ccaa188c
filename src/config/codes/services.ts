import type { CompanyConfig } from '#/config/company/CompanyConfig'
import type { ImageKey } from '#/config/look/Images'
import type { StringKey } from '#/strings/Strings'
import * as Codes from './Constants'

/**
 * The services for which a driver can go online, in the order of the menus. Each is named by the trip type of its jobs.
 */
export const SERVICES = [
  Codes.TRIP_TYPE_NORMAL,
  Codes.TRIP_TYPE_RENTAL,
  Codes.TRIP_TYPE_PARCEL_DELIVERY,
  Codes.TRIP_TYPE_CARGO,
  Codes.TRIP_TYPE_FOOD_DELIVERY,
] as const

export type Service = (typeof SERVICES)[number]

/** A table with a row for each service. If a service is added, the compiler reports each table that lacks its row. */
export type ByService<Row> = { readonly [Each in Service]: Row }

/**
 * The service of a trip type. `undefined` for corporate, shuttle and outstation trips, which belong to none: the caller
 * must decide what to do with those.
 */
export const serviceOf = (type: number | null | undefined): Service | undefined =>
  SERVICES.find(service => service === type)

export function rowOf<Row>(table: ByService<Row>, type: number | null | undefined): Row | undefined {
  const service = serviceOf(type)
  return service && table[service]
}

/**
 * How a job stands with this driver. "offered": drivers can still accept it. "his": he has it and must do it. "done": he
 * has finished it or given it up. "lost": it was cancelled, or somebody took it from him.
 */
export type Standing = 'offered' | 'his' | 'done' | 'lost'

/** How a job stands if the server answers a request about it with one of these error codes. */
export const REFUSED_STANDINGS: { readonly [code: number]: Standing | undefined } = {
  [Codes.RIDE_ALREADY_COMPLETED]: 'done',
  [Codes.RIDE_ALREADY_ACCEPTED]: 'lost',
  [Codes.RIDE_ALREADY_CANCELED]: 'lost',
  [Codes.NO_DATA_FOUND]: 'lost',
}

type ServiceFacts = {
  /** The field of the company's configuration that switches the service on. */
  flag: keyof CompanyConfig['module_config']
  name: StringKey
  image: ImageKey
  /** Describes the service where the driver can switch it on. */
  message: StringKey
  /** The part of the company's configuration that says how long before its time a booked job may be started. */
  schedule?: 'schedule_config' | 'parcel_schedule_config' | 'rental_schedule_config'
  /** Its position on the home screen while the driver is offline. */
  place: number
  /** The field in which the record of a job has its status. */
  statusField: 'trip_status' | 'parcel_status' | 'cargo_status' | 'delivery_status'
  /** The same for the number by which drivers and customers know the job. */
  numberField: 'trip_number' | 'parcel_number' | 'cargo_number' | 'order_number'
  /**
   * How a job stands with the driver, by its status. In a status that is not listed the job is his, so that none gets
   * lost.
   */
  standings: { readonly [status: number]: Standing | undefined }
  /** The statuses to which the driver's answer takes a job that is offered to him. */
  accepted: number
  refused: number
  /** The text that tells the driver who has cancelled his job, for the statuses that say so. */
  lossWords?: { readonly [status: number]: StringKey | undefined }
  /**
   * From this status on, `isArriving` in the store is true: the driver has come near the pickup, or has begun a
   * booking. If this is `undefined`, `isArriving` stays unchanged.
   */
  arrivingFrom: number | undefined
  /**
   * Texts of the screen on which the driver cancels a job: the title, and the button with which he keeps the job after
   * all.
   */
  cancelling: { title: StringKey; goOn: StringKey }
  /**
   * The trip type as an emergency alert must have it. The platform wants a text for some services and a number for
   * others.
   */
  alertType: (type: Service) => string | number
  /** The service's id and name in the list of what the company offers. This id is not a trip type. */
  listed: { id: number; name: string }
}

const standings = {
  [Codes.STATUS_PROCESSING]: 'offered',
  [Codes.STATUS_COMPLETED]: 'done',
  [Codes.STATUS_DRIVER_CANCCELED]: 'done',
  [Codes.STATUS_REJECTED]: 'done',
  [Codes.STATUS_NO_DRIVERS]: 'lost',
  [Codes.STATUS_RIDE_CANCELED]: 'lost',
  [Codes.STATUS_ADMIN_CENCELED]: 'lost',
} as const
const usual = { standings, accepted: Codes.STATUS_ACCEPTED, refused: Codes.STATUS_REJECTED } as const
const ride = {
  ...usual,
  statusField: 'trip_status',
  numberField: 'trip_number',
  lossWords: {
    [Codes.STATUS_RIDE_CANCELED]: 'user_cancelled_trip',
    [Codes.STATUS_ADMIN_CENCELED]: 'admin_cancelled_trip',
  },
  arrivingFrom: Codes.STATUS_ARRIVING,
  cancelling: { title: 'canceltripbtntitle', goOn: 'btnSubmit' },
  alertType: String,
} as const
const delivery = {
  ...usual,
  image: 'ic_ParcelHomeImage',
  cancelling: { title: 'canceldeliverybtntitle', goOn: 'btnContinueDelivery' },
  alertType: Number,
} as const

export const serviceFacts: ByService<ServiceFacts> = {
  [Codes.TRIP_TYPE_NORMAL]: {
    ...ride,
    flag: 'taxi_enabled',
    listed: { id: 1, name: 'taxi' },
    name: 'lblEHailing',
    image: 'ic_TaxiHomeImage',
    message: 'E_hailing_message',
    schedule: 'schedule_config',
    place: 0,
  },
  [Codes.TRIP_TYPE_RENTAL]: {
    ...ride,
    flag: 'rental_enabled',
    listed: { id: 3, name: 'rental' },
    name: 'lblRental',
    image: 'ic_carhome_rental',
    message: 'E_rental_message',
    schedule: 'rental_schedule_config',
    place: 3,
  },
  [Codes.TRIP_TYPE_PARCEL_DELIVERY]: {
    ...delivery,
    flag: 'parcel_delivery_enabled',
    listed: { id: 4, name: 'parcel' },
    name: 'lblParcel',
    message: 'E_parcel_message',
    schedule: 'parcel_schedule_config',
    place: 1,
    statusField: 'parcel_status',
    numberField: 'parcel_number',
    standings: {
      ...standings,
      [Codes.PARCEL_STATUS_RETURN_COMPLETE]: 'done',
      [Codes.PARCEL_STATUS_REPLACE_COMPLETE]: 'done',
    },
    lossWords: {
      [Codes.STATUS_RIDE_CANCELED]: 'user_cancelled_delivery',
      [Codes.STATUS_ADMIN_CENCELED]: 'admin_cancelled_delivery',
    },
    arrivingFrom: Codes.STATUS_ARRIVING,
  },
  [Codes.TRIP_TYPE_CARGO]: {
    ...delivery,
    flag: 'cargo_delivery_enabled',
    listed: { id: 5, name: 'cargo' },
    name: 'lblCargo',
    message: 'E_cargo_message',
    place: 4,
    statusField: 'cargo_status',
    numberField: 'cargo_number',
    arrivingFrom: undefined,
  },
  [Codes.TRIP_TYPE_FOOD_DELIVERY]: {
    flag: 'food_delivery_enabled',
    listed: { id: 2, name: 'food' },
    name: 'lblFood',
    image: 'ic_FoodHomeImage',
    message: 'E_food_message',
    place: 2,
    statusField: 'delivery_status',
    numberField: 'order_number',
    standings: {
      [Codes.ORDER_STATUS_PROCESSING]: 'offered',
      [Codes.ORDER_STATUS_DELIVERED]: 'done',
      [Codes.ORDER_STATUS_REJECTED]: 'done',
      [Codes.ORDER_STATUS_DRIVER_CANCELLED]: 'done',
      [Codes.ORDER_STATUS_NO_DELIVERY_BOY]: 'lost',
      [Codes.ORDER_STATUS_USER_CANCELLED]: 'lost',
      [Codes.ORDER_STATUS_ADMIN_CANCELLED]: 'lost',
    },
    accepted: Codes.ORDER_STATUS_ASSIGNED,
    refused: Codes.ORDER_STATUS_REJECTED,
    lossWords: {
      [Codes.ORDER_STATUS_USER_CANCELLED]: 'order_cancelled_by_customer',
      [Codes.ORDER_STATUS_ADMIN_CANCELLED]: 'order_cancelled_admin',
    },
    arrivingFrom: Codes.ORDER_STATUS_APPROACHING,
    cancelling: { title: 'cancelOrderHeaderTitle', goOn: 'btnContinueOrder' },
    alertType: String,
  },
}

/** How a job with this status stands with its driver. `undefined` if the trip type belongs to no service. */
export function standingIn(type: number | null | undefined, status: unknown): Standing | undefined {
  const facts = rowOf(serviceFacts, type)
  return facts && (facts.standings[Number(status)] ?? 'his')
}

/** What the server says of a job: the status and the driver of its record, or the code with which it refuses to send one. */
type WordOnJob = { status?: unknown; driver?: unknown; errorCode?: number }

/**
 * Whether the server's word on a job also tells what has become of an accept that got no reply. It does if it names the
 * driver, or if the job has ended. A job that is still offered tells nothing, because the record may be older than the
 * accept. So may a refusal. And until the accept has arrived, the server may not find the job for this driver.
 */
export function settlesAccept(type: number | undefined, { status, driver, errorCode }: WordOnJob): boolean {
  if (errorCode !== undefined) return errorCode !== Codes.NO_DATA_FOUND && !!REFUSED_STANDINGS[errorCode]
  const standing = standingIn(type, status)
  if (standing === 'offered' || Number(status) === rowOf(serviceFacts, type)?.refused) return false
  return standing !== 'his' || !!Number(driver)
}
