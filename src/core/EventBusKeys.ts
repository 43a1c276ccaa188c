import type { LocationFix } from '#/base/geo'
import type { Service } from '#/config/codes/services'
import type { FareResult } from '#/config/codes/TripPricing'
import type { LiveEventBody, LiveEventName } from './liveEvents'
import type { CurrentTrip } from './store/TripSlice'

/**
 * What only the device itself posts, with what it tells. A message from outside that bears such a name never reaches the
 * bus: it could feign a position or raise an alert that nobody can close.
 */
type DeviceEvents = {
  AcceptedCargoOrder: unknown
  AcceptedParcelOrder: unknown
  ArrivingAtDelivery: unknown
  /** Live messages may have been missed: who lives by them asks the server. */
  catch_up: unknown
  /** Milliseconds by which the phone's clock has moved. */
  clock_set: number
  current_location: LocationFix
  DELacceptOrder: unknown
  disconnectOnDelay: unknown
  gps_changed: { gps_status: boolean }
  location_ismock: boolean
  MqttConnect: unknown
  MqttDisconnect: unknown
  OnAcceptFromSchedule: unknown
  OnDeliveryBroadcast: unknown
  /** The driver is led to his own jobs of this service. */
  own_jobs: Service
  /** A job that rings is over by the server's word. */
  request_over: CurrentTrip
  /** Whether the driver has been given the parcels, or may take them. */
  OnParcelBroadcast: { isOwn: boolean }
  onPricingChange: FareResult
  OnServiceTypeChanged: number
  /** Per cent. */
  OTAUpdate: number
}

/** The keys in use with what is posted under each: the device's own, and the live events under their names. */
export type EventBusKeys = DeviceEvents & { [Name in LiveEventName]: LiveEventBody<Name> }

export type EventBusKey = keyof EventBusKeys
