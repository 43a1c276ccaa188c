import type { CompanyConfig } from '#/config/company/CompanyConfig'
import type { ImageKey } from '#/config/look/Images'
import type { StringKey } from '#/strings/Strings'
import * as Codes from './Constants'

/** What a driver can go online for, in the order of the menus. A service is named by the type that its jobs bear. */
export const SERVICES = [
  Codes.TRIP_TYPE_NORMAL,
  Codes.TRIP_TYPE_RENTAL,
  Codes.TRIP_TYPE_PARCEL_DELIVERY,
  Codes.TRIP_TYPE_CARGO,
  Codes.TRIP_TYPE_FOOD_DELIVERY,
] as const

export type Service = (typeof SERVICES)[number]

/** A table with a row for each service: the compiler asks for the row of a new one. */
export type ByService<Row> = { readonly [Each in Service]: Row }

/** Corporate, shuttle and outstation trips belong to no service. Whoever meets one says what holds for it. */
export const serviceOf = (type: number | null | undefined): Service | undefined =>
  SERVICES.find(service => service === type)

export function rowOf<Row>(table: ByService<Row>, type: number | null | undefined): Row | undefined {
  const service = serviceOf(type)
  return service && table[service]
}

/** A job is offered to drivers, it is this driver's to do, he has done it or given it up, or somebody took it from him. */
export type Standing = 'offered' | 'his' | 'done' | 'lost'

/** The same by the code with which the server refuses to tell of a job, or to let the driver go on with it. */
export const REFUSED_STANDINGS: { readonly [code: number]: Standing | undefined } = {
  [Codes.RIDE_ALREADY_COMPLETED]: 'done',
  [Codes.RIDE_ALREADY_ACCEPTED]: 'lost',
  [Codes.RIDE_ALREADY_CANCELED]: 'lost',
  [Codes.NO_DATA_FOUND]: 'lost',
}

type ServiceFacts = {
  /** The company's switch. */
  flag: keyof CompanyConfig['module_config']
  name: StringKey
  image: ImageKey
  /** Introduces it to the driver who may switch it on. */
  message: StringKey
  /** The part of the company's configuration that says how much earlier than booked a job may be started. */
  schedule?: 'schedule_config' | 'parcel_schedule_config' | 'rental_schedule_config'
  /** Its place on the offline home. */
  place: number
  /** How a job stands with the driver who has it. In a status without a row it is his, lest one get lost. */
  standings: { readonly [status: number]: Standing | undefined }
  /** What he reads of a job that somebody has called off, where more is known than that. */
  lossWords?: { readonly [status: number]: StringKey | undefined }
  /** The status from which a job counts as arriving. Without one the flag stays as it was. */
  arrivingFrom: number | undefined
  /** Of the screen on which the driver cancels a job: its title, and the button that leaves the job alone. */
  cancelling: { title: StringKey; goOn: StringKey }
  /** Writes its type into an alert: the platform reads those of rides as text, and those of deliveries as numbers. */
  alertType: (type: Service) => string | number
  /** As one of the services that the company offers. This id is no trip type. */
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
const ride = {
  standings,
  lossWords: {
    [Codes.STATUS_RIDE_CANCELED]: 'user_cancelled_trip',
    [Codes.STATUS_ADMIN_CENCELED]: 'admin_cancelled_trip',
  },
  arrivingFrom: Codes.STATUS_ARRIVING,
  cancelling: { title: 'canceltripbtntitle', goOn: 'btnSubmit' },
  alertType: String,
} as const
const delivery = {
  image: 'ic_ParcelHomeImage',
  standings,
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
    arrivingFrom: undefined,
  },
  [Codes.TRIP_TYPE_FOOD_DELIVERY]: {
    flag: 'food_delivery_enabled',
    listed: { id: 2, name: 'food' },
    name: 'lblFood',
    image: 'ic_FoodHomeImage',
    message: 'E_food_message',
    place: 2,
    standings: {
      [Codes.ORDER_STATUS_PROCESSING]: 'offered',
      [Codes.ORDER_STATUS_DELIVERED]: 'done',
      [Codes.ORDER_STATUS_REJECTED]: 'done',
      [Codes.ORDER_STATUS_DRIVER_CANCELLED]: 'done',
      [Codes.ORDER_STATUS_NO_DELIVERY_BOY]: 'lost',
      [Codes.ORDER_STATUS_USER_CANCELLED]: 'lost',
      [Codes.ORDER_STATUS_ADMIN_CANCELLED]: 'lost',
    },
    lossWords: {
      [Codes.ORDER_STATUS_USER_CANCELLED]: 'order_cancelled_by_customer',
      [Codes.ORDER_STATUS_ADMIN_CANCELLED]: 'order_cancelled_admin',
    },
    arrivingFrom: Codes.ORDER_STATUS_APPROACHING,
    cancelling: { title: 'cancelOrderHeaderTitle', goOn: 'btnContinueOrder' },
    alertType: String,
  },
}

/** How a job in this status stands with the driver who has it; nothing for what belongs to no service. */
export function standingIn(type: number | null | undefined, status: unknown): Standing | undefined {
  const facts = rowOf(serviceFacts, type)
  return facts && (facts.standings[Number(status)] ?? 'his')
}
