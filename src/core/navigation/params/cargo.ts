import type { CargoHistoryRecord, CargoRecord, CargoRequestBody } from '#/core/records/cargo'

export type CargoParams = {
  CargoHomeUI: undefined
  CargoNewRequest: { body: CargoRequestBody }
  /** Without params the job that the phone keeps. */
  CargoOnTrip: { trip: CargoRecord } | undefined
  CargoRatings: { trip: CargoRecord }
  CargoDetail: { model: { tripHistoryModel: CargoHistoryRecord } }
}
