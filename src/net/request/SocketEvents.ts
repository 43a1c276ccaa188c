/**
 * The live events between the rider's application and this one. Other code may know them by these names, as in
 * `ApiEndpoints`.
 */
export const SocketEvents = {
  SOCKET_ON_CHAT_ON_MESSAGE_RECEIVE: 'ReceiveMessage',
  SOCKET_SET_LOCATION: 'setLocation',
  SOCKET_ON_WAITING_TIMER: 'onWaitingTimer',
  SOCKET_ON_CANCEL_VEHICLE_TYPE_CHANGE_REQUEST: 'CancelVehicleTypeChange',
  SOCKET_ON_CANCEL_LUGGAGE_CHANGE_REQUEST: 'CancelLuggageChange',
  SOCKET_RENTAL_ON_CANCEL_VEHICLE_TYPE_CHANGE_REQUEST: 'RCancelVehicleTypeChange',
  /** Not sent: the server finds out itself that the driver is near the vendor. */
  SOCKET_ON_PARTNER_APPROACHING: 'DELonApproaching',
} as const
