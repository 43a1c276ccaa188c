/*
 * Supplies the rows reached from the home area. Only TaxiHome has a screen of its own.
 */
import type { HomeParams } from '#/app/core/navigation/params/home'
import { onDemand } from '#/app/shell/onDemand'
import { PlainScreen } from '#/app/shell/PlainScreen'
import { type Routes, slide } from './Route'

/**
 * TaxiHome is not marked urgent, so `loadUrgentScreens` does not fetch it directly; its script
 * loads when the screen first opens. The other rows show `PlainScreen`.
 */
export const homeRoutes: Routes<HomeParams> = {
  TaxiHome: {
    screen: onDemand(async () => (await import('#/features/home/TaxiHome/TaxiHome')).TaxiHome),
  },
  ScanQrToken: { screen: PlainScreen },
  EnterTokanPopup: { screen: PlainScreen },
  SwitchServiceType: { screen: PlainScreen, ...slide },
  SelectServiceType: { screen: PlainScreen },
  Queue: { screen: PlainScreen },
  SelectLocation: { screen: PlainScreen, ...slide },
  StreetPickupTrip: { screen: PlainScreen, ...slide },
  SavedPlacesList: { screen: PlainScreen, ...slide },
  SetDestination: { screen: PlainScreen, ...slide },
  StreetPickUpInfo: { screen: PlainScreen, ...slide },
}
