/*
 * Supplies the cargo rows, each with a screen loaded through `onDemand`. The request, trip and
 * ratings screens are urgent, so `loadUrgentScreens` fetches them ahead.
 */
import type { CargoParams } from '#/app/core/navigation/params/cargo'
import { onDemand } from '#/app/shell/onDemand'
import { noGesture, type Routes, request } from './Route'

/**
 * In CargoNewRequest `request` is spread last and already holds `animation: 'none'` and the
 * disabled gesture, so its values are the ones that count.
 */
export const cargoRoutes: Routes<CargoParams> = {
  CargoHomeUI: { screen: onDemand(async () => (await import('#/features/cargo/CargoHomeUI')).CargoHomeUI) },
  CargoDetail: { screen: onDemand(async () => (await import('#/features/cargo/CargoDetail')).CargoDetail) },
  CargoNewRequest: {
    screen: onDemand(async () => (await import('#/features/cargo/CargoNewRequest')).CargoNewRequest, {
      isUrgent: true,
    }),
    animation: 'none',
    ...noGesture,
    ...request,
  },
  CargoOnTrip: {
    screen: onDemand(async () => (await import('#/features/cargo/CargoOnTrip')).CargoOnTrip, {
      isUrgent: true,
    }),
    ...noGesture,
  },
  CargoRatings: {
    screen: onDemand(async () => (await import('#/features/cargo/CargoRatings')).CargoRatings, {
      isUrgent: true,
    }),
    ...noGesture,
  },
}
