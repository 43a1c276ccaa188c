import type { Id } from '#/base/ids'
import { TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import type { TripHistoryRecord } from '#/core/records/taxi'
import { driverId } from '#/features/account/signedIn'
import type { HistoryPage, Paged } from '#/net/clients/jobRows'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, messageAndCode, operation, params } from '#/net/request/operation'
import { showFailureToast } from '#/ui/dialogs/toasts'
import type { Load } from '#/ui/screen/useLoaded'
import type { Dates } from './EarningPeriod'

/** The totals of a period. `online_hours` counts seconds. */
export type EarningModel = { total_earning?: Numeric; total_jobs?: Numeric; online_hours?: Numeric }

/** The amounts of the chart, by their labels. */
export type ChartReply = {
  [Field in `${'weekly' | 'monthly' | 'yearly'}_earning`]?: Record<string, Numeric>
}

/** The history can be loaded by offset or by page number, and each way has its own form of reply. */
type TripHistoryReply = Paged & {
  history?: TripHistoryRecord[]
  list?: TripHistoryRecord[]
  pagination?: { has_next?: boolean }
}

type EarningRequest = Dates & { driver_id: Id; service_type: number }

const read = { method: 'get', failure: messageAndCode } as const
const drivers = { ...read, baseUrl: ApiEndpoints.BASE_URL_DRIVER } as const
const trips = { ...read, baseUrl: ApiEndpoints.BASE_URL_TRIP_NEW } as const

export const earningApis = {
  getEarning: operation({
    ...drivers,
    endPoint: ApiEndpoints.API_EARNING,
    send: params<EarningRequest>,
    answer: data<EarningModel | undefined>,
  }),

  getChartData: operation({
    ...drivers,
    endPoint: ApiEndpoints.API_GET_CHART_DATA,
    send: params<EarningRequest & { data_type: number }>,
    answer: data<ChartReply | undefined>,
  }),

  getTripHistory: operation({
    ...trips,
    endPoint: ApiEndpoints.API_TRIP_HISTORY,
    send: params<HistoryPage | (Dates & { page: number; no_of_records: number })>,
    answer: data<TripHistoryReply | undefined>,
  }),

  getTripRatings: operation({
    ...trips,
    endPoint: ApiEndpoints.API_TRIP_RATINGS,
    send: params,
    answer: data<unknown>,
  }),
}

export type OnFailure = (message: string, errorCode?: number) => void

/** Makes a failure callback that tells the driver why it failed, then calls `onError`. */
export const telling =
  (onError: () => void): OnFailure =>
  (message, errorCode) => {
    showFailureToast(message, errorCode)
    onError()
  }

export const earningRequest = (service_type: number, dates: Dates): EarningRequest => ({
  ...dates,
  driver_id: driverId() ?? '',
  service_type,
})

/** The totals of rentals come from a server of their own. */
export const loadTotals =
  (service: number, dates: Dates): Load<EarningModel | undefined> =>
  (onSuccess, onError) => {
    const ask =
      service === TRIP_TYPE_RENTAL ? rentalTripApi.getRentalWeeklyEarningsAPI : earningApis.getEarning
    ask(earningRequest(service, dates), onSuccess, telling(onError))
  }

/** The server for rentals takes no dates for today. */
export function loadTodayTotals(service: number, dates: Dates): Load<EarningModel | undefined> {
  if (service !== TRIP_TYPE_RENTAL) return loadTotals(service, dates)
  const request = { driver_id: driverId() ?? '', service_type: service }
  return (onSuccess, onError) => rentalTripApi.getRentalTodayEarningsAPI(request, onSuccess, telling(onError))
}
