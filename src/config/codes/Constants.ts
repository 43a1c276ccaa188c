import type { ImageURISource } from 'react-native'
import { Images } from '#/config/look/Images'
import { Strings } from '#/strings/Strings'

// The codes that the server and the application share. Their odd names and missing numbers are the server's.

export const USER_TYPE_DRIVER = 'D'
export const COMMON_USER_TYPE_DRIVER = '2'
export const COMMON_USER_TYPE_PASSENGER = '3'

export const TRIP_TYPE_NORMAL = 1 as const
export const TRIP_TYPE_RENTAL = 2 as const
export const TRIP_TYPE_CORPORATE = 3
export const TRIP_TYPE_SHUTTLE = 4
export const TRIP_TYPE_OUTSTATION = 5
export const TRIP_TYPE_FOOD_DELIVERY = 7 as const
export const TRIP_TYPE_PARCEL_DELIVERY = 8 as const
export const TRIP_TYPE_CARGO = 9 as const
export const TRIP_TYPE_SERVICES = 10

export const STATUS_PROCESSING = 1
export const STATUS_NO_DRIVERS = 2
export const STATUS_ACCEPTED = 3
export const STATUS_ARRIVING = 4
export const STATUS_IN_PROGRESS = 5
export const STATUS_DRIVER_CANCCELED = 6
export const STATUS_RIDE_CANCELED = 7
export const STATUS_COMPLETED = 8
export const STATUS_ARRIVED = 9
export const STATUS_REJECTED = 11
export const STATUS_ADMIN_CENCELED = 12

/** The statuses in which a trip counts as cancelled. */
export const STATUS_CANCEL_ARRAY: readonly number[] = [
  STATUS_ADMIN_CENCELED,
  STATUS_DRIVER_CANCCELED,
  STATUS_REJECTED,
  STATUS_RIDE_CANCELED,
  STATUS_NO_DRIVERS,
]

export const PARCEL_STATUS_RETURN = 16
export const PARCEL_STATUS_REPLACE = 17
export const PARCEL_STATUS_RETURN_COMPLETE = 18
export const PARCEL_STATUS_REPLACE_COMPLETE = 19

/** The statuses of jobs in which the customer or his goods are aboard. */
export const ABOARD: readonly (number | undefined)[] = [
  STATUS_IN_PROGRESS,
  PARCEL_STATUS_RETURN,
  PARCEL_STATUS_REPLACE,
]

export const ORDER_STATUS_PROCESSING = 1
export const ORDER_STATUS_NO_DELIVERY_BOY = 2
export const ORDER_STATUS_REJECTED = 3
export const ORDER_STATUS_ASSIGNED = 4
export const ORDER_STATUS_APPROACHING = 5
export const ORDER_STATUS_ARRIVED = 6
export const ORDER_STATUS_PICKED_UP = 7
export const ORDER_STATUS_DELIVERED = 8
export const ORDER_STATUS_DRIVER_CANCELLED = 9
export const ORDER_STATUS_USER_CANCELLED = 10
export const ORDER_STATUS_ADMIN_CANCELLED = 11
export const ORDER_STATUS_RETURN = 16
export const ORDER_STATUS_REPLACE = 17
export const ORDER_STATUS_RETURN_COMPLETED = 18
export const ORDER_STATUS_REPLACE_COMPLETED = 19

/** The statuses in which a food order is over, whatever its outcome. */
export const ORDER_STATUS_COMPLETED: readonly number[] = [
  ORDER_STATUS_DELIVERED,
  ORDER_STATUS_USER_CANCELLED,
  ORDER_STATUS_DRIVER_CANCELLED,
  ORDER_STATUS_ADMIN_CANCELLED,
  ORDER_STATUS_NO_DELIVERY_BOY,
  ORDER_STATUS_REJECTED,
]

export const VENDOR_STATUS_PENDING = 1
export const VENDOR_STATUS_PREPARING = 2
export const VENDOR_STATUS_READY = 3
export const VENDOR_STATUS_CANCELLED = 4
export const VENDOR_STATUS_CANCELLED_TIMER = 5

export const PAYMENT_STATUS_SUCCESS = 1
export const PAYMENT_STATUS_PENDING = 2
export const PAYMENT_STATUS_FAILED = 3
export type PaymentStatus =
  typeof PAYMENT_STATUS_SUCCESS | typeof PAYMENT_STATUS_PENDING | typeof PAYMENT_STATUS_FAILED

export const DRIVER_REGISTER_BASIC = 1
export const DRIVER_REGISTER_BANK_DETAILS = 2
export const DRIVER_REGISTER_DRIVER_DOCUMENTS = 3
export const DRIVER_REGISTER_EXTRA_FIELDS = 4
export const DRIVER_REGISTER_ADD_VEHICLE = 5
export const DRIVER_REGISTER_VEHICLE_DOCUMENTS = 6
export const DRIVER_REGISTER_VEHICLE_EXTRA_FIELDS = 7

/** Whose documents and answers the company wants: the driver's or his vehicle's. */
export const OWNER_DRIVER = 1 as const
export const OWNER_VEHICLE = 2 as const
export type OwnerType = typeof OWNER_DRIVER | typeof OWNER_VEHICLE

export const TRANSACTION_TYPE_ADD_TO_WALLET = 1
export const TRANSACTION_TYPE_WITHDRAW_FROM_WALLET = 2
/** The same code as that of a withdrawal, so this transaction shows as a withdrawal too. */
export const TRANSACTION_TYPE_DELIVERY_REFUND = 2
export const TRANSACTION_TYPE_TRIP_TRANSACTION = 3
export const TRANSACTION_TYPE_SUBSCRIPTION_CHARGES = 4
export const TRANSACTION_TYPE_INCENTIVE = 5
export const TRANSACTION_TYPE_REFERRAL_REWARD = 6
export const TRANSACTION_TYPE_PAYOUT = 7
export const TRANSACTION_TYPE_PAYIN = 8
export const TRANSACTION_TYPE_WALLET_TO_WALLET = 9
export const TRANSACTION_TYPE_WALLET_TRANSACTION_CHARGE = 10
export const TRANSACTION_TYPE_REWARD = 11
export const REFERAL_DRIVER_TRANSACTOIN = 12
export const TRANSACTION_TYPE_DELIVERY_ORDER_PAYMENT = 13
export const TRANSACTION_TYPE_DELIVERY_FEE = 14
export const TRANSACTION_TYPE_VENDOR_PAYOUT = 15
export const TRANSACTION_TYPE_DELIVERY_ORDER_CANCELLATION = 16
export const TRANSACTION_TYPE_DELIVERY_ORDER_REJECTION = 17
export const TRANSACTION_TYPE_DELIVERY_VENDOR_FARE = 18
export const TRANSACTION_TYPE_DELIVERY_VENDOR_SUBSCRIPTION = 19
export const TRANSACTION_TYPE_DELIVERY_VENDOR_CANCELLATION = 20
export const TRANSACTION_TYPE_CASH_TO_CREDIT = 21
export const TRANSACTION_TYPE_USER_RULES = 22
export const TRANSACTION_TYPE_TIP = 23
export const TRANSACTION_TYPE_DELIVERY_VENDOR_REJECTION = 24

/** The fare is calculated. */
export const PRICE_CALCULATION_TYPE_AUTO = 1
/** The fare was fixed at booking. */
export const PRICE_CALCULATION_TYPE_FIX = 2
/** The driver enters the fare that his meter shows. */
export const PRICE_CALCULATION_TYPE_MANUAL = 3

export const PRICE_TYPE_CHART_PRICE = 2
export const PRICE_TYPE_PER_KM_FOR_CHART_PRICE = 1
export const PRICE_TYPE_RANGE_FOR_CHART_PRICE = 2

export const RENTAL_FARE_TYPE_CUSTOM = 1
export const RENTAL_FARE_TYPE_HOURLY = 2
export const RENTAL_FARE_TYPE_DAILY = 3

export const LOC_TYPE_HOME = 1
export const LOC_TYPE_WORK = 2
export const LOC_TYPE_OTHER = 3
export const LOC_TYPE_PICK = 4

export const REWARD_ACTION_SIGN_UP = 1
export const REWARD_ACTION_TRIP = 2

// Error codes with which the server refuses a request about a job, because the job is over or not the driver's.
export const RIDE_ALREADY_CANCELED = 2002
export const RIDE_ALREADY_COMPLETED = 2003
/** Another driver has accepted the job. */
export const RIDE_ALREADY_ACCEPTED = 2004
export const NO_DATA_FOUND = 4001

/** The values of the field `type` in push messages and in the application's own notifications. */
export const NOTIFICATION_TYPE = {
  AcceptRide: 'accept_ride',
  Scheduled_accept_ride: 'scheduled_accept_ride',
  Driver_not_Availabel: 'nodriver_available',
  Driver_Arriving: 'driver_arriving',
  Driver_Arrived: 'driver_arrived',
  StartRide: 'start_ride',
  RideComplete: 'complete_ride',
  RideCancelled: 'ride_cancelled',
  Chat: 'chat',
  AdminCancelled: 'admin_cancelled',
  RouteChange: 'route_change',
  AcceptRide_Pool: 'pool_accept_ride',
  Driver_not_Availabel_Pool: 'pool_nodriver_available',
  Driver_Arriving_Pool: 'pool_driver_arriving',
  Driver_Arrived_Pool: 'pool_driver_arrived',
  StartRide_Pool: 'pool_start_ride',
  RideComplete_Pool: 'pool_complete_ride',
  RideCancelled_Pool: 'pool_ride_cancelled',
  AcceptRide_Rental: 'rental_accept_ride',
  Driver_not_Availabel_Rental: 'rental_nodriver_available',
  Driver_Arriving_Rental: 'rental_driver_arriving',
  Driver_Arrived_Rental: 'rental_driver_arrived',
  StartRide_Rental: 'rental_start_ride',
  RideComplete_Rental: 'rental_complete_ride',
  RideCancelled_Rental: 'rental_ride_cancelled',
  r_driver_arriving: 'r_driver_arriving',
  rental_start_ride: 'rental_start_ride',
  parcel_accept_ride: 'parcel_accept_ride',
  parcel_driver_arriving: 'parcel_driver_arriving',
  parcel_driver_arrived: 'parcel_driver_arrived',
  parcel_start_ride: 'parcel_start_ride',
  parcel_complete_ride: 'parcel_complete_ride',
  parcel_ride_cancelled: 'parcel_ride_cancelled',
  admin: 'admin',
  broadcast: 'broadcast',
  delivery_broadcast: 'delivery_broadcast',
  parcel_broadcast: 'parcel_broadcast',
  account_blocked: 'account_blocked',
  delivery_admin_cancelled: 'del_admin_cancelled',
  ChangeVehicleTypeOnceArrived: 'vehicletype_change',
  RentalChangeVehicleTypeOnceArrived: 'r_vehicletype_change',
  ChangeLuggageOnceArrived: 'luggage_change',
  on_driver_change: 'driver_change',
  vehicleTypeChanged: 'primary_vehicle_type_changed',
} as const

/** The text for a server error; `undefined` if there is none for this code. */
export const getErrorForCode = (code?: number): string | undefined =>
  code ? Strings[`Error_${code}`] : undefined

type PaymentMode = number | undefined

export function PAYMENT_MODE(mode: PaymentMode): string {
  if (mode === 1) return Strings.cash_payment
  if (mode === 2) return Strings.online_payment
  if (mode === 3) return Strings.wallet_payment
  return ''
}

export function PAYMENT_MODE_SHORT(mode: PaymentMode): string {
  if (mode === 1) return Strings.Cash
  if (mode === 2) return Strings.card
  if (mode === 3) return Strings.Wallet
  return ''
}

/** The label of the amount on the rating screen. */
export function PAYMENT_MODE_RATING(mode: PaymentMode): string {
  if (mode === 1) return Strings.amountCashCollect
  if (mode === 2) return Strings.amountCardCollect
  if (mode === 3) return Strings.amountWallet
  return ''
}

export function PAYMENT_MODE_IMAGE(mode: PaymentMode): ImageURISource {
  if (!mode || mode === 1) return Images.ic_Cash
  return mode === 3 ? Images.ic_SideWalletIcon : Images.ic_Card
}
