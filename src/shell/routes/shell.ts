/*
 * Maps the application's frame and its general choice lists to their screens. The splash is
 * imported directly, so it can show before any other script has loaded.
 */
import type { ShellParams } from '#/core/navigation/params/shell'
import { onDemand } from '#/shell/onDemand'
import { SplashScreen } from '#/shell/SplashScreen/SplashScreen'
import { UnderMaintainance } from '#/ui/screen/UnderMaintainance'
import { modal, noGesture, type Routes, slide } from './Route'

/**
 * `Splash` must stay the first key, as `routes` spreads this table first. `Home` loads ahead for
 * every signed-in driver, even with an empty list of services.
 */
export const shellRoutes: Routes<ShellParams> = {
  Splash: { screen: SplashScreen, ...noGesture },
  SelectCountry: {
    screen: onDemand(async () => (await import('#/ui/choices/SelectCountry')).SelectCountry),
    ...slide,
  },
  MultiSelectList: {
    screen: onDemand(async () => (await import('#/ui/choices/MultiSelectList')).MultiSelectList),
    ...slide,
  },
  Home: {
    screen: onDemand(async () => (await import('#/shell/HomeDrawer')).HomeDrawer, { isUrgent: true }),
  },
  Filter: { screen: onDemand(async () => (await import('#/ui/choices/Filter')).Filter), ...modal },
  // Not loaded on demand: during maintenance the server may no longer have its script.
  UnderMaintainance: { screen: UnderMaintainance },
}
