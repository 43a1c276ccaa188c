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

/** The driver's company. An empty record when nobody is signed in. */
export type CompanyRecord = {
  company_id?: Id
  /** Sent as the API key in place of the edition's own. */
  company_uuid?: string
  name?: string
  company_currency?: string
  currency?: string
  currency_symbol?: string
  /** Where others can follow the company's trips. */
  company_domain?: string
}

/** Failed tries of one phone number. */
export type AuthAttempt = {
  /** Dial code and number joined. */
  phoneNumber: string
  attempts: number
  /** Milliseconds since the epoch; absent until blocked. */
  willBeUnblockedAt?: number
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

/** An area whose drivers wait in line for requests. */
export type QueueArea = {
  queue_id: Id
  title: string
  /** -1 takes every vehicle type. */
  vehicle_type_id?: Id
  geofence: Coordinates[]
}

type ZoneArea = { zone_id: Id; geofence_area: Coordinates[] }

/** The place towards which the driver wants requests. */
export type SetDestinationRecord = Coordinates & {
  id?: Id
  location?: string
  date?: string
  created_date?: string
}

/** All that is needed to ask how a payment went. Nothing of a card belongs here. */
export type RunningPayment = {
  /** Ours. The server knows it only of a payment that was announced under it. */
  transaction_id: string
  driver_id?: Id
  type: WalletPaymentType
  amount: number | string
  /** What the charges leave of a withdrawal. */
  payout?: number | string
  /** How far a withdrawal is that a gateway pays out: the wallet is debited first, and the gateway asked only then. */
  payoutStep?: 'debit' | 'due' | 'asked'
  /** It is a request to the company, not a payment. */
  isCash?: boolean
  /**
   * In the form; with the driver at the gateway; with him back from it, or gone from there without our having seen it lead
   * back; or over: then the server has had its last word.
   */
  place: 'form' | 'gateway' | 'back' | 'left' | 'over'
  /** What the driver has read of it, or says himself: that he has not paid. */
  knows: 'nothing' | 'pending' | 'failed' | 'unpaid'
  /** The same for the build before this one, which would tell him "Failed" anew. */
  told?: PaymentStatus
  /** Milliseconds since the epoch. */
  startedAt: number
  /** Milliseconds since the epoch. Until then a bank may need, and "not paid" proves nothing. */
  openUntil: number
  /** When the server was last asked, in milliseconds since the epoch. */
  askedAt?: number

  /** The gateway, by the route of its page. */
  route?: RouteName
  pay_request_id?: string
  /** The gateway, by its id, where it has no page and yet a call that tells how a payment went. */
  gateway?: number

  /** The numbers of the history's newest entries at its start. Without them it cannot be found there. */
  knownEntries?: string[]
  /** How later payments of the same amount went. Each of them has an entry of its own in the history. */
  laterResults?: PaymentStatus[]

  /** The server's last word, until the driver has read it. */
  result?: PaymentStatus
}

/** The driver has pressed SOS. */
export type Alarm = {
  jobId: Id
  tripType: Service
  /** Where he was last seen by then. */
  place?: Coordinates
  /** Milliseconds since the epoch, by the server's clock. */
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
 * What must survive a restart beside the job in hand. A key without a value counts as absent; "cleared" is an
 * empty record, list or text, 0 or false, or no value, whichever the key's type allows.
 */
export type SessionRecord = {
  user?: UserRecord
  is_logged_in?: boolean
  /** Who signed in last on this phone. */
  last_driver_id?: Id
  /** Sent unchanged as the `Authorization` header; empty when nobody is signed in. */
  token: string
  /** The push service's address of this device. */
  fcmToken?: string
  deviceInfo?: DeviceInfo
  /** Wrong passwords and codes. */
  loginAttempts: AuthAttempt[]
  /** One-time codes sent again. */
  resendAttempts?: AuthAttempt[]
  /**
   * Where an unfinished registration goes on: the next step's route and its parameters. One that was begun elsewhere has
   * only the steps in `missing`, each with the types of the documents that it is about.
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
  /** The driver has acknowledged the notice on location in the background. */
  isPermissionAsked?: boolean
  /** The driver's number is registered with the call-masking service. */
  is_engage_registered?: boolean
  /** Version of the database of online hours. */
  db_version?: number

  isOnline: boolean
  /** He has gone offline himself with work in hand, and is not led back to it unasked. */
  hasLeftWork?: boolean
  /** He has asked to go offline, and the server has not answered that. */
  isGoingOffline?: boolean
  /** He is to go offline as soon as he has no work in hand any more. */
  isToGoOffline?: boolean
  /** He has gone online for his work, and the server has not answered that. */
  isToTellOnline?: boolean
  /** The services the driver is online for. */
  HomeArray: DriverService[]
  /** All services the driver may work, in the order shown. */
  activeServices?: DriverService[]
  /** Of the assigned vehicle; no value means not looked up yet. */
  vehicle_id?: Id
  /** Of the assigned vehicle; no value means not looked up yet. */
  vehicle_type_id?: Id
  /** The food delivery area the driver is in. */
  serviceAreadID?: Id
  /** All that his company has given him. */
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
  /** Vehicle type with which the driver joined the queue; -1 when it takes any. */
  queue_vehicle_type?: Id
  /** The queue that the driver has left himself, until he has driven out of its area or goes offline. */
  left_queue_id?: Id
  queueList?: QueueArea[]
  zone_models?: { last_updated_at?: Id; zone: ZoneArea[] }
  current_location?: { region: LocationFix }
  /**
   * Where the phone last knew well where it is, and until when he may surely have stayed there. It may be killed under a roof,
   * which lets no good position in.
   */
  good_location?: Coordinates & { time: number }
  set_destination?: SetDestinationRecord

  /** Until the server has answered it. */
  alarm?: Alarm
  /** Whether anybody hears of his alarms beside the company; absent until the server has said so. */
  hasContacts?: boolean

  /** The payments whose end the server has not told yet, or the driver not read. */
  running_payments?: RunningPayment[]
}
