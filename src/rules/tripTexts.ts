import type { ImageURISource } from 'react-native'
import { BuildSettings } from '#/base/BuildSettings'
import type { Id } from '#/base/ids'
import {
  ORDER_STATUS_ADMIN_CANCELLED,
  ORDER_STATUS_APPROACHING,
  ORDER_STATUS_DELIVERED,
  ORDER_STATUS_DRIVER_CANCELLED,
  ORDER_STATUS_NO_DELIVERY_BOY,
  ORDER_STATUS_PICKED_UP,
  ORDER_STATUS_REJECTED,
  ORDER_STATUS_USER_CANCELLED,
  STATUS_ACCEPTED,
  STATUS_ADMIN_CENCELED,
  STATUS_COMPLETED,
  STATUS_DRIVER_CANCCELED,
  STATUS_IN_PROGRESS,
  STATUS_REJECTED,
  STATUS_RIDE_CANCELED,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, SERVICES, serviceFacts, serviceOf } from '#/config/codes/services'
import { specialCompanies } from '#/config/company/specialCompanies'
import { type ImageKey, Images } from '#/config/look/Images'
import { type StringKey, Strings } from '#/strings/Strings'

type Code = number | null | undefined

const TRIP_STATUSES = new Map<Code, string>([
  [STATUS_ACCEPTED, 'Accepted'],
  [STATUS_REJECTED, 'Rejecet'],
  [STATUS_RIDE_CANCELED, 'Cancelled'],
  [STATUS_DRIVER_CANCCELED, 'Cancelled'],
  [STATUS_ADMIN_CENCELED, 'Cancelled'],
  [STATUS_COMPLETED, 'Completed'],
  [STATUS_IN_PROGRESS, 'In Progress'],
])

/** The status of a past trip. It is in English for all drivers. */
export const getTripStatus = (status: Code): string => TRIP_STATUSES.get(status) ?? 'Processing'

const ORDER_STATUSES = new Map<Code, StringKey>([
  [ORDER_STATUS_PICKED_UP, 'Pickedup'],
  [ORDER_STATUS_APPROACHING, 'Approaching'],
  [ORDER_STATUS_USER_CANCELLED, 'Cancelled'],
  [ORDER_STATUS_DRIVER_CANCELLED, 'Cancelled'],
  [ORDER_STATUS_ADMIN_CANCELLED, 'Cancelled'],
  [ORDER_STATUS_DELIVERED, 'delivered'],
  [ORDER_STATUS_REJECTED, 'statusRejected'],
])

export const getFoodStatus = (orderStatus: Code): string =>
  orderStatus === ORDER_STATUS_NO_DELIVERY_BOY
    ? 'No Delivery Boy'
    : Strings[ORDER_STATUSES.get(orderStatus) ?? 'Processing']

/** The names of trip types that belong to no service. They are in English for all drivers. */
const OTHER_TRIPS = new Map<unknown, string>([
  ['3', 'Corporate'],
  ['4', 'Shuttle'],
  ['5', 'Outstation'],
])

/** The name of a trip type, which must be given as text. Any other value counts as a taxi trip. */
export function getTripsValidation(typeText: unknown): string {
  const service = SERVICES.find(each => String(each) === typeText) ?? TRIP_TYPE_NORMAL
  return OTHER_TRIPS.get(typeText) ?? Strings[serviceFacts[service].name]
}

/** The number by which drivers and customers know a job. Empty as long as it is not known. */
export const jobNumber = (number: Id | undefined): string => (number ? `#${number}` : '')

export function getPaymentModeText(mode: Code): string {
  if (mode === 2) return Strings.card
  return mode === 3 ? Strings.Wallet : Strings.Cash
}

const COMPANY_PICTURES: { readonly [company: string]: Partial<ByService<ImageKey>> | undefined } = {
  [specialCompanies.ownPictures]: {
    [TRIP_TYPE_NORMAL]: 'ic_ReserveTaxiIcon',
    [TRIP_TYPE_RENTAL]: 'ic_ReserveRatelIcon',
  },
  [specialCompanies.brandPictures]: {
    [TRIP_TYPE_NORMAL]: 'ic_Ehail_brand',
    [TRIP_TYPE_RENTAL]: 'ic_Ehail_brand',
  },
}

export type ServiceIntroduction = { text: string; image: ImageURISource; message: string }

/**
 * The name, picture and description of a service, for the screen on which the driver can switch it on. A trip type that
 * belongs to no service gets those of the taxi.
 */
export function getServiceTypeNameAndImage(tripType: Code): ServiceIntroduction {
  const service = serviceOf(tripType) ?? TRIP_TYPE_NORMAL
  const { name, image, message } = serviceFacts[service]
  const picture = COMPANY_PICTURES[BuildSettings.COMPANY_ID]?.[service] ?? image
  return { text: Strings[name], image: Images[picture], message: Strings[message] }
}
