import type { CargoHistoryRecord, CargoRecord, CargoRequestBody } from '#/core/records/cargo'

export type CargoParams = {
  CargoHomeUI: undefined
  CargoNewRequest: { body: CargoRequestBody }
  /** Without params it shows the job that the driver is working on. */
  CargoOnTrip: { trip: CargoRecord } | undefined
  CargoRatings: { trip: CargoRecord }
  CargoDetail: { model: { tripHistoryModel: CargoHistoryRecord } }
}
