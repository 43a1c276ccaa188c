import type { Coming } from './Coming'

export type HomeParams = {
  /** The map of the online home by itself. */
  TaxiHome: undefined
} & Coming<
  | 'ScanQrToken'
  | 'EnterTokanPopup'
  | 'SwitchServiceType'
  | 'SelectServiceType'
  | 'Queue'
  | 'SelectLocation'
  | 'StreetPickupTrip'
  | 'SavedPlacesList'
  | 'SetDestination'
  | 'StreetPickUpInfo'
>
