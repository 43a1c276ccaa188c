/**
 * The keys in use and who posts them: the device itself, the driver's inbox on the live channel under the event's
 * own name, or a push message.
 */
const EventBusKeys = {
  AcceptedCargoOrder: 'device',
  AcceptedParcelOrder: 'device',
  ArrivingAtDelivery: 'device',
  CancelLuggageChange: 'inbox',
  CancelVehicleTypeChange: 'inbox',
  CRonAdminCancel: 'inbox',
  CRonUserCancel: 'inbox',
  clock_set: 'device',
  current_location: 'device',
  DELacceptOrder: 'device',
  DELonAdminCancel: 'inbox',
  DELonApproaching: 'inbox',
  DELonMultiAssign: 'inbox',
  DELonUserCancel: 'inbox',
  DELonVendorCancel: 'inbox',
  DELonVendorPrepared: 'inbox',
  DELonVendorReject: 'inbox',
  destination_change: 'push',
  disconnectOnDelay: 'device',
  DLonAdminCancel: 'inbox',
  DLonBroadcastRequest: 'inbox',
  DLonMultiAssign: 'inbox',
  DLonUserCancel: 'inbox',
  driver_change: 'push',
  gps_changed: 'device',
  location_ismock: 'device',
  luggage_change: 'push',
  MqttConnect: 'device',
  MqttDisconnect: 'device',
  OnAcceptFromSchedule: 'device',
  onAdminCancel: 'inbox',
  onBroadcastRequest: 'inbox',
  OnDeliveryBroadcast: 'device',
  onPricingChange: 'device',
  OnServiceTypeChanged: 'device',
  onUserCancel: 'inbox',
  onWaitingTimer: 'inbox',
  OTAUpdate: 'device',
  r_vehicletype_change: 'push',
  RCancelVehicleTypeChange: 'inbox',
  RTacceptRequest: 'inbox',
  RTonAdminCancel: 'inbox',
  RTonUserCancel: 'inbox',
  vehicletype_change: 'push',
} as const

export type EventBusKey = keyof typeof EventBusKeys

const posters: { readonly [key: string]: string | undefined } = EventBusKeys

/**
 * Whether only the device may post the key. A message from outside that bears such a name must not reach the bus:
 * it could feign a position or raise an alert that nobody can close.
 */
export const isPostedByDeviceOnly = (key: string): boolean => posters[key] === 'device'
