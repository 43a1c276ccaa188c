/** What shares an id replaces each other on the phone's screen. */
export const NotificationIds = {
  /** The platform's own push messages of parcels and food orders. */
  pushedDelivery: 124,
  chat: 777,
  weakConnection: 888,
  gpsOff: 1020,
  /** Requests, reminders of trips, and broadcasts to a service area. */
  request: 4654,
  broadcast: 4655,
  laterJob: 4657,
  lostJob: 4658,
  alarm: 4659,
  payment: 4660,
  plan: 4661,
} as const
