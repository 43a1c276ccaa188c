import type { Coordinates, LocationFix } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { PaymentStatus } from '#/config/codes/Constants'
import type { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import type { CountryRecord } from '#/config/look/countries'
import type { RouteName } from '#/core/navigation/RouteParams'
import type { DriverService, UserRecord } from '#/core/records/driver'
import type { DeliveryServiceArea } from '#/core/records/food'
import type { LanguageRecord } from '#/strings/StringTable'

/** The driver's company. It may be an empty record if nobody is signed in. */
export type CompanyRecord = {
  company_id?: Id
  /** If there is one, it is sent as the API key in place of the edition's own. */
  company_uuid?: string
  name?: string
  company_currency?: string
  currency?: string
  currency_symbol?: string
  /** The address of the website on which others can follow the company's trips. */
  company_domain?: string
}

/** The wrong sign-ins with one phone number, or the codes that were sent to it again. */
export type AuthAttempt = {
  /** The dial code followed by the number. */
  phoneNumber: string
  attempts: number
  /** Milliseconds since 1970. Absent as long as the number is not blocked. */
  willBeUnblockedAt?: number
  /** Milliseconds since 1970. Until then the platform's answer counts that it does not let the owner of the number in. */
  barredUntil?: number
}

export type OperationRegions = {
  last_updated?: Id
  geofences: {
    geoData: Coordinates[]
    /** Trip types, separated by commas. */
    service_type_ids: string
    company: { company_uuid: string; id: Id; currency: string; type: Id }
  }[]
}

/** An area in which drivers queue for requests. */
export type QueueArea = {
  queue_id: Id
  title: string
  /** -1 means any vehicle type. */
  vehicle_type_id?: Id
  geofence: Coordinates[]
}

type ZoneArea = { zone_id: Id; geofence_area: Coordinates[] }

/** The destination that the driver has set, because he wants requests in that direction. */
export type SetDestinationRecord = Coordinates & {
  id?: Id
  location?: string
  date?: string
  created_date?: string
}

/** A plan that the driver is buying, with all that is needed to find out whether he has got it. */
export type PlanPurchase = {
  driver_id: Id
  subscription: Id
  serviceType: number
  /** In milliseconds of the server's time. Until then the server may still be at work on it. */
  openUntil: number
}

/** A payment whose result is still open, with all that is needed to ask for it later. Never keep card data here. */
export type RunningPayment = {
  /** The phone makes this id. The server knows it only if the payment was announced to it under this id. */
  transaction_id: string
  driver_id?: Id
  type: WalletPaymentType
  amount: number | string
  /** For a withdrawal: the amount that the driver gets after charges. */
  payout?: number | string
  /**
   * Set for a withdrawal that a gateway pays out. "debit": the wallet is being debited. "due": that is done, and the
   * gateway has yet to be asked to pay. "asked": it was asked.
   */
  payoutStep?: 'debit' | 'due' | 'asked'
  /** Set if this is no payment but a request to the company, which then takes or pays cash. */
  isCash?: boolean
  /**
   * Where the payment is. "form": no page has opened, and the form waits for the result. "gateway": the driver is on the
   * gateway's page. "back": the gateway has led him back. "left": he has left its page, and nobody knows whether he had
   * finished there. "over": the server's answer is final.
   */
  place: 'form' | 'gateway' | 'back' | 'left' | 'over'
  /**
   * The result that the driver has read so far. "unpaid": he has paid again, so he believes that this one has failed.
   */
  knows: 'nothing' | 'pending' | 'failed' | 'unpaid'
  /**
   * The same as `knows`, as the build before this one keeps it. Should the phone go back to that build, it must not tell
   * the driver "Failed" again.
   */
  told?: PaymentStatus
  /** Milliseconds since 1970. */
  startedAt: number
  /**
   * Milliseconds since 1970. Until then the bank may still be working on the payment, so the answer "not paid" proves
   * nothing.
   */
  openUntil: number
  /** The time at which the server was last asked, in milliseconds since 1970. */
  askedAt?: number

  /** The route of the gateway's page, if it has one. */
  route?: RouteName
  pay_request_id?: string
  /** The id of a gateway without a page, if it can be asked how a payment went. */
  gateway?: number

  /**
   * The numbers of the newest entries in the wallet's history when the payment began. Without them, the payment cannot be
   * found among the later entries.
   */
  knownEntries?: string[]
  /**
   * The results of later payments of the same amount. Each has its own entry in the history, which must not be taken for
   * that of this payment.
   */
  laterResults?: PaymentStatus[]

  /** The final result, until the driver has read it. */
  result?: PaymentStatus
}

/** An emergency alert: the driver has pressed SOS. */
export type Alarm = {
  jobId: Id
  tripType: Service
  /** The driver's last known position at that time. */
  place?: Coordinates
  /** Milliseconds since 1970, by the server's clock. */
  time: number
}

export type DeviceInfo = {
  DeviceVersion: string
  DeviceVersionName: string
  DeviceManufacturer: string
  DeviceIpAddress: string
  DeviceId: string
  publicIp: string
}

/**
 * All that the store keeps over a restart, apart from the driver's jobs. A key with the value `undefined` counts as
 * absent. A cleared key has an empty record, list or text, 0, false or no value, as its type allows.
 */
export type SessionRecord = {
  user?: UserRecord
  is_logged_in?: boolean
  /** The driver who last signed in on this phone. */
  last_driver_id?: Id
  /** Sent unchanged as the `Authorization` header. Empty if nobody has signed in or begun to register. */
  token: string
  /** The address of this phone at the push service. */
  fcmToken?: string
  deviceInfo?: DeviceInfo
  /** Sign-ins with a wrong password or code. */
  loginAttempts: AuthAttempt[]
  /** Requests to send a one-time code again. */
  resendAttempts?: AuthAttempt[]
  /**
   * The next step of an unfinished registration: the route of its screen, and the params. If the registration was begun
   * on another phone, only the steps in `missing` are left. Each of those lists the types of the documents that are
   * missing.
   */
  registrationData?: {
    screen?: RouteName
    params?: Record<string, unknown>
    missing?: Partial<Record<RouteName, Id[]>>
  }

  company?: CompanyRecord
  company_config?: CompanyConfig
  opearation_region?: OperationRegions
  secondary_company_currency?: { currency_code: string; currency_exchange_rate: Numeric }
  default_country?: CountryRecord
  language: LanguageRecord
  /** Absent until the driver has chosen a language. */
  language_id?: string
  /** The driver has confirmed the notice that his position is also read in the background. */
  isPermissionAsked?: boolean
  /** The camera is open, or the phone has ended the page while it was, and no photo has come from it since. */
  losesCameraPhotos?: boolean
  /** The driver's phone number is registered with the service that hides it from riders. */
  is_engage_registered?: boolean
  /** Version of the database of online hours. */
  db_version?: number

  isOnline: boolean
  /**
   * The driver has gone offline himself in the middle of a job. Then the application does not lead him back to that job
   * by itself.
   */
  hasLeftWork?: boolean
  /**
   * The driver has said that he goes offline. He still has a ride, a rental or a parcel, or the server has not answered yet.
   */
  isGoingOffline?: boolean
  /** The driver goes offline as soon as he has no job any more. */
  isToGoOffline?: boolean
  /** The driver has gone online for a job that he has, and the server has not answered yet. */
  isToTellOnline?: boolean
  /** The services for which the driver is online. */
  HomeArray: DriverService[]
  /** All services that the driver may offer, in the order in which they are shown. */
  activeServices?: DriverService[]
  /** The driver's vehicle. Absent as long as the server has not been asked. */
  vehicle_id?: Id
  /** The type of that vehicle. Absent as long as the server has not been asked. */
  vehicle_type_id?: Id
  /** The food delivery area whose open orders the driver sees: the last one of `service_areas`. */
  serviceAreadID?: Id
  /** All food delivery areas in which the driver may work. */
  service_areas?: DeliveryServiceArea[]
  walkthrough_homeSelection?: boolean
  walkthrough_online?: boolean
  walkthrough_schedule?: boolean
  walkthrough_manualRide?: boolean

  is_in_queue?: boolean
  queue_id?: Id
  /** The driver's place in the queue. */
  queue_no?: number
  queue_title?: string
  /** The vehicle type with which the driver joined the queue; -1 if the queue is open to all types. */
  queue_vehicle_type?: Id
  /**
   * The queue that the driver has left himself. He does not join it again until he has driven out of its area or gone
   * offline.
   */
  left_queue_id?: Id
  queueList?: QueueArea[]
  zone_models?: { last_updated_at?: Id; zone: ZoneArea[] }
  current_location?: { region: LocationFix }
  /**
   * The last exact position, and the last time at which the driver may still have been there. It is kept over a restart,
   * because the phone may end the page in a garage or the like, where it gets no exact position.
   */
  good_location?: Coordinates & { time: number }
  set_destination?: SetDestinationRecord

  /** An emergency alert that the server has not confirmed yet. */
  alarm?: Alarm
  /**
   * Whether the driver has emergency contacts, who get his alerts besides the company. Absent until the server has said
   * so.
   */
  hasContacts?: boolean

  /** Payments without a final result, or whose result the driver has not read yet. */
  running_payments?: RunningPayment[]

  /** The plan that the driver is buying. Absent once the server has answered. */
  plan_purchase?: PlanPurchase
}
