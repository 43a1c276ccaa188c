/*
 * Maps the cargo routes to screens that load on demand. Those needed from a request to the rating
 * are marked urgent, and the driver cannot swipe them away.
 */
import { TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import type { CargoParams } from '#/core/navigation/params/cargo'
import { onDemand } from '#/shell/onDemand'
import { noGesture, type Routes, request } from './Route'

/**
 * After `loadUrgentScreens([TRIP_TYPE_CARGO])` three scripts load ahead, while `CargoHomeUI` and
 * `CargoDetail` wait until they open.
 */
const urgent = { urgentFor: [TRIP_TYPE_CARGO] }

export const cargoRoutes: Routes<CargoParams> = {
  CargoHomeUI: { screen: onDemand(async () => (await import('#/features/cargo/CargoHomeUI')).CargoHomeUI) },
  CargoDetail: { screen: onDemand(async () => (await import('#/features/cargo/CargoDetail')).CargoDetail) },
  CargoNewRequest: {
    screen: onDemand(async () => (await import('#/features/cargo/CargoNewRequest')).CargoNewRequest, urgent),
    ...request,
  },
  CargoOnTrip: {
    screen: onDemand(async () => (await import('#/features/cargo/CargoOnTrip')).CargoOnTrip, urgent),
    ...noGesture,
  },
  CargoRatings: {
    screen: onDemand(async () => (await import('#/features/cargo/CargoRatings')).CargoRatings, urgent),
    ...noGesture,
  },
}
