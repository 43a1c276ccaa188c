/*
 * Maps the routes around the home screen, such as the queue, street pickups and saved places, to
 * screens that load on demand. No row states an urgency, so neither `loadUrgentScreens` nor
 * `loadMenuScreens` fetches them; each script waits for its screen's first opening.
 */
import type { HomeParams } from '#/core/navigation/params/home'
import { onDemand } from '#/shell/onDemand'
import { type Routes, slide } from './Route'

/**
 * `EnterTokanPopup` is a transparent modal, so the screen beneath stays visible around it; as an
 * ordinary card it would cover that screen. Rows without `slide` set no animation here and follow
 * the navigator's own options. The key of a row is the route's name, which must match the one in
 * `HomeParams`.
 */
export const homeRoutes: Routes<HomeParams> = {
  TaxiHome: {
    screen: onDemand(async () => (await import('#/features/home/TaxiHome/TaxiHome')).TaxiHome),
  },
  ScanQrToken: {
    screen: onDemand(async () => (await import('#/features/home/ScanQrToken/ScanQrToken')).ScanQrToken),
  },
  EnterTokanPopup: {
    screen: onDemand(
      async () => (await import('#/features/home/ScanQrToken/EnterTokanPopup')).EnterTokanPopup,
    ),
    presentation: 'transparentModal',
  },
  SwitchServiceType: {
    screen: onDemand(
      async () => (await import('#/features/home/SwitchServiceType/SwitchServiceType')).SwitchServiceType,
    ),
    ...slide,
  },
  SelectServiceType: {
    screen: onDemand(
      async () => (await import('#/features/home/SelectServiceType/SelectServiceType')).SelectServiceType,
    ),
  },
  Queue: { screen: onDemand(async () => (await import('#/features/home/Queue/Queue')).Queue) },
  SelectLocation: {
    screen: onDemand(
      async () => (await import('#/features/home/SelectLocation/SelectLocation')).SelectLocation,
    ),
    ...slide,
  },
  StreetPickupTrip: {
    screen: onDemand(
      async () => (await import('#/features/home/StreetPickupTrip/StreetPickupTrip')).StreetPickupTrip,
    ),
    ...slide,
  },
  SavedPlacesList: {
    screen: onDemand(
      async () => (await import('#/features/home/SavedPlacesList/SavedPlacesList')).SavedPlacesList,
    ),
    ...slide,
  },
  SetDestination: {
    screen: onDemand(
      async () => (await import('#/features/home/SetDestination/SetDestination')).SetDestination,
    ),
    ...slide,
  },
  StreetPickUpInfo: {
    screen: onDemand(
      async () => (await import('#/features/home/StreetPickUpInfo/StreetPickUpInfo')).StreetPickUpInfo,
    ),
    ...slide,
  },
}
