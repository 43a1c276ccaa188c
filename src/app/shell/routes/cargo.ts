import type { CargoParams } from '#/app/core/navigation/params/cargo'
import { PlainScreen } from '#/app/shell/PlainScreen'
import { noGesture, type Routes, request } from './Route'

export const cargoRoutes: Routes<CargoParams> = {
  CargoHomeUI: { screen: PlainScreen },
  CargoDetail: { screen: PlainScreen },
  CargoNewRequest: { screen: PlainScreen, ...noGesture, ...request },
  CargoOnTrip: { screen: PlainScreen, ...noGesture },
  CargoRatings: { screen: PlainScreen, ...noGesture },
}
