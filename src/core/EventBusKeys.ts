import type { LocationFix } from '#/base/geo'
import type { Service } from '#/config/codes/services'
import type { FareResult } from '#/config/codes/TripPricing'
import type { LiveEventBody, LiveEventName } from './liveEvents'
import type { CurrentTrip } from './store/TripSlice'

/**
 * The events that only the application itself may post, with their payloads. A message from outside with such a name
 * never reaches the bus. It could fake a position, or raise an alert that nobody can close.
 */
type DeviceEvents = {
  AcceptedCargoOrder: unknown
  AcceptedParcelOrder: unknown
  ArrivingAtDelivery: unknown
  /** Live messages may have been missed, so listeners that depend on them must ask the server. */
  catch_up: unknown
  /** The phone's clock was set, by this many milliseconds. */
  clock_set: number
  current_location: LocationFix
  DELacceptOrder: unknown
  disconnectOnDelay: unknown
  gps_changed: { gps_status: boolean }
  /** The server may have acted on a call for whose answer the driver has stopped waiting. */
  late_answer: unknown
  location_ismock: boolean
  MqttConnect: unknown
  MqttDisconnect: unknown
  OnAcceptFromSchedule: unknown
  OnDeliveryBroadcast: unknown
  /** The list of the driver's own jobs of this service is to open. */
  own_jobs: Service
  /** The server says that a job is over whose request still rings. */
  request_over: CurrentTrip
  /** New parcels are there. `isOwn` tells whether they were given to the driver, or are open to all drivers. */
  OnParcelBroadcast: { isOwn: boolean }
  onPricingChange: FareResult
  OnServiceTypeChanged: number
  /** How much of an update has been loaded, in percent. */
  OTAUpdate: number
}

/** All events and their payloads: those of the application itself, and the live events from the server. */
export type EventBusKeys = DeviceEvents & { [Name in LiveEventName]: LiveEventBody<Name> }

export type EventBusKey = keyof EventBusKeys
