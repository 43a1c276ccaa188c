import type { ImageURISource } from 'react-native'
import { BuildSettings } from '#/base/BuildSettings'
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
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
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

/** The status of a past trip; in English, whatever the driver's language. */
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

/** The name of the service that a trip type given as text belongs to. */
export function getTripsValidation(typeText: unknown): string {
  if (typeText === '2') return Strings.lblRental
  if (typeText === '3') return 'Corporate'
  if (typeText === '4') return 'Shuttle'
  if (typeText === '5') return 'Outstation'
  if (typeText === '7') return Strings.lblFood
  if (typeText === '8') return Strings.lblParcel
  if (typeText === '9') return Strings.lblCargo
  return Strings.lblEHailing
}

export function getPaymentModeText(mode: Code): string {
  if (mode === 2) return Strings.card
  return mode === 3 ? Strings.Wallet : Strings.Cash
}

/** Two companies show their own pictures of these services. */
const COMPANY_PICTURES: {
  readonly [company: string]: { taxi: ImageURISource; rental: ImageURISource } | undefined
} = {
  66: { taxi: Images.ic_ReserveTaxiIcon, rental: Images.ic_ReserveRatelIcon },
  641: { taxi: Images.ic_Ehail_brand, rental: Images.ic_Ehail_brand },
}

/** How a service introduces itself to the driver who may switch it on. */
export function getServiceTypeNameAndImage(tripType: Code): ServiceIntroduction {
  const own = COMPANY_PICTURES[BuildSettings.COMPANY_ID]
  switch (tripType) {
    case TRIP_TYPE_RENTAL:
      return {
        text: Strings.lblRental,
        image: own?.rental ?? Images.ic_carhome_rental,
        message: Strings.E_rental_message,
      }
    case TRIP_TYPE_FOOD_DELIVERY:
      return { text: Strings.lblFood, image: Images.ic_FoodHomeImage, message: Strings.E_food_message }
    case TRIP_TYPE_PARCEL_DELIVERY:
      return { text: Strings.lblParcel, image: Images.ic_ParcelHomeImage, message: Strings.E_parcel_message }
    case TRIP_TYPE_CARGO:
      return { text: Strings.lblCargo, image: Images.ic_ParcelHomeImage, message: Strings.E_cargo_message }
    default:
      return {
        text: Strings.lblEHailing,
        image: own?.taxi ?? Images.ic_TaxiHomeImage,
        message: Strings.E_hailing_message,
      }
  }
}

export type ServiceIntroduction = { text: string; image: ImageURISource; message: string }
