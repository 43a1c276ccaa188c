/*
 * Brings the histories of the services, which differ in paging, field names and detail screens, to
 * one list of `SummaryTrip`. Each entry of `histories` joins a way to ask for a page with a `read`
 * that converts one row. `history` binds the two to a span and its dates, and the result is a page
 * source that the paged list drives. Failures pass through `telling`, so the driver sees the
 * reason before the list learns that the page has failed.
 */
import type { Id } from '#/base/ids'
import {
  COMMON_USER_TYPE_DRIVER,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { ByService } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { CargoHistoryRecord } from '#/core/records/cargo'
import type { PastFoodOrder } from '#/core/records/food'
import type { ParcelHistoryRecord } from '#/core/records/parcel'
import type { RentalHistoryRecord } from '#/core/records/rental'
import type { TripHistoryRecord } from '#/core/records/taxi'
import { driverId } from '#/features/account/signedIn'
import type { Dates } from '#/features/earnings/EarningPeriod'
import { earningApis, type OnFailure, telling } from '#/features/earnings/earningApis'
import { settleCharges } from '#/features/parcel/charges'
import { isDroppedByVendor } from '#/live/inHand/standing'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import type { HistoryPage, Paged } from '#/net/clients/jobRows'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { Strings } from '#/strings/Strings'
import type { Page, PageRequest, PageSource } from '#/ui/lists/usePagedList'

/** What a summary shows of a past job, whatever its service. */
export type SummaryTrip = {
  /**
   * Taken from a differently named field for each service. It is undefined if the server's row
   * lacks it.
   */
  id?: Id
  final_trip_fare?: Numeric
  payment_mode?: Numeric
  wallet_id?: Id
  /** A date-time text, or milliseconds. */
  request_time?: string | number
  /**
   * Codes of orders and of other jobs are read by different tables, so this number means something
   * only together with the service.
   */
  trip_status?: Numeric
  /** The job was called off, although its status does not say so. */
  isCalledOff?: boolean
  /**
   * Holds on to the server's whole row, because the detail screens take that and not this
   * shortened form.
   */
  onPress(): void
}

/**
 * Chooses the totals and the way of paging, and for parcels also which fare is shown.
 */
export type Span = 'today' | 'week'

/**
 * Loads one page. The dates stand apart from the request because they stay the same for the whole
 * list, while the request changes from page to page.
 */
type Ask<Row> = (
  dates: Dates,
  request: PageRequest,
  onPage: (page: Page<Row>) => void,
  onError: OnFailure,
) => void

/**
 * A call to the server that pages by offset. The reply may be undefined, which `byOffset` takes
 * for an empty last page.
 */
type Operation<Row> = (
  request: HistoryPage,
  onSuccess: (reply: (Paged & { history?: Row[] }) | undefined) => void,
  onError: OnFailure,
) => void

/** In these lists a short page need not be the last one: the server says which page is. */
const byOffset =
  <Row>(operation: Operation<Row>): Ask<Row> =>
  (dates, { start, limit }, onPage, onError) =>
    operation(
      { ...dates, user_id: driverId() ?? '', user_type: COMMON_USER_TYPE_DRIVER, start, limit },
      // An empty page ends the list, too. Otherwise a server that never names the last page would be asked for ever.
      reply =>
        onPage({ rows: reply?.history ?? [], isLast: reply?.is_last === 'Y' || !reply?.history?.length }),
      onError,
    )

/**
 * Asks the same endpoint as the offset form, but by page number, and the rows come in `list`
 * instead of `history`. Without `pagination` nobody could tell whether more pages follow, so such
 * a reply counts as a failure and not as the end of the list.
 */
const byNumber: Ask<TripHistoryRecord> = (dates, { page, limit }, onPage, onError) =>
  earningApis.getTripHistory(
    { ...dates, page, no_of_records: limit },
    reply =>
      reply?.pagination
        ? onPage({ rows: reply.list ?? [], isLast: !reply.pagination.has_next })
        : onError(Strings.something_went_wrong),
    onError,
  )

/** For a list that ends with its first page, such as that of a week's rentals. */
const firstPageOf =
  <Row>(ask: Ask<Row>): Ask<Row> =>
  (dates, request, onPage, onError) =>
    ask(dates, request, ({ rows }) => onPage({ rows, isLast: true }), onError)

/**
 * `askWeek` is needed only where a week is paged in another way than today. `read` gets the span
 * for services whose rows show different figures in the two tabs.
 */
type History<Row> = { ask: Ask<Row>; askWeek?: Ask<Row>; read(row: Row, span: Span): SummaryTrip }

/**
 * The row type is settled in the first call and does not appear in the function that comes back.
 * That is why sources of quite different rows fit the one type of `sourceOf`.
 */
const history =
  <Row>({ ask, askWeek = ask, read }: History<Row>) =>
  (span: Span, dates: Dates): PageSource<SummaryTrip> => ({
    // `isLast` is passed on as the server's answer gave it, since the number of rows does not tell
    // whether the list has ended.
    ask: (request, onSuccess, onError) =>
      (span === 'week' ? askWeek : ask)(
        dates,
        request,
        ({ rows, isLast }) => onSuccess({ rows: rows.map(row => read(row, span)), isLast }),
        telling(onError),
      ),
    // Works on converted rows, so it need not know what each service calls its id.
    idOf: ({ id }) => id,
  })

/**
 * The shape in which the trip, rental, parcel and cargo screens are given their row. The food
 * screen gets `order` instead.
 */
const asModel = <Row>(tripHistoryModel: Row) => ({ model: { tripHistoryModel } })

const askRentals = byOffset<RentalHistoryRecord>(rentalTripApi.getRentalTripHistory)

type ServiceHistory = {
  /** The key of the heading above the jobs. */
  title: 'Triplabel' | 'deliveries' | 'Orderslabel'
  /**
   * Each call builds a new source, and a new source makes the list load again. Callers should
   * therefore keep the result for as long as span, service and dates stay the same.
   */
  sourceOf: ReturnType<typeof history>
}

/** For each service: how to load its history, which fields of a row the summary shows, and which screen a tap opens. */
export const histories: ByService<ServiceHistory> = {
  [TRIP_TYPE_NORMAL]: {
    title: 'Triplabel',
    sourceOf: history({
      ask: byOffset(earningApis.getTripHistory),
      askWeek: byNumber,
      read: row => ({
        id: row.trip_request_id,
        final_trip_fare: row.fare_info?.final_trip_fare,
        payment_mode: row.payment_info?.payment_mode,
        wallet_id: row.payment_info?.wallet_id,
        request_time: row.request_time,
        trip_status: row.trip_basic_info?.trip_status,
        onPress: () => NavigationService.push('TripDetail', asModel(row)),
      }),
    }),
  },
  [TRIP_TYPE_RENTAL]: {
    title: 'Triplabel',
    sourceOf: history({
      ask: askRentals,
      askWeek: firstPageOf(askRentals),
      // Rentals give the request time in seconds, and the row expects milliseconds: 1,718,193,600
      // becomes 1,718,193,600,000, which is noon UTC on 12 June 2024.
      read: row => ({
        id: row.id,
        final_trip_fare: row.trip_fare,
        payment_mode: row.payment_mode,
        wallet_id: row.wallet_id,
        request_time: Number(row.trip_request_time) * 1000,
        trip_status: row.status,
        onPress: () => NavigationService.push('RentalTripDetail', asModel(row)),
      }),
    }),
  },
  [TRIP_TYPE_PARCEL_DELIVERY]: {
    title: 'deliveries',
    sourceOf: history({
      ask: byOffset<ParcelHistoryRecord>(ParcelTripApi.getParcelTripHistory),
      // Today shows the total after the other charges are settled, while a week shows the plain
      // fare. A fare of 50 with a scheduled charge of 5, paid by card, reads 45 today and 50 in
      // the weekly tab.
      read: (row, span) => ({
        id: row.parcel_request_id,
        final_trip_fare:
          span === 'today'
            ? settleCharges(row.fare_info?.final_parcel_fare, row.fare_info?.other_charges, row.payment_mode)
                .total
            : row.fare_info?.final_parcel_fare,
        payment_mode: row.payment_mode,
        wallet_id: row.payment_info?.wallet_id,
        request_time: row.request_time,
        trip_status: row.parcel_status,
        onPress: () => NavigationService.push('ParcelDetail', asModel(row)),
      }),
    }),
  },
  [TRIP_TYPE_CARGO]: {
    title: 'deliveries',
    sourceOf: history({
      ask: byOffset<CargoHistoryRecord>(CargoTripApi.getCargoTripHistory),
      read: row => ({
        id: row.cargo_request_id,
        final_trip_fare: row.fare_info?.final_cargo_fare,
        payment_mode: row.payment_mode,
        wallet_id: row.payment_info?.wallet_id,
        request_time: row.request_time,
        trip_status: row.cargo_status,
        onPress: () => NavigationService.push('CargoDetail', asModel(row)),
      }),
    }),
  },
  [TRIP_TYPE_FOOD_DELIVERY]: {
    title: 'Orderslabel',
    sourceOf: history({
      ask: byOffset<PastFoodOrder>(FoodDeliveryApi.getOrdeHistory),
      // The vendor can drop an order without a change of `delivery_status`, so the whole row is
      // examined for that.
      read: row => ({
        id: row.delivery_request_id,
        final_trip_fare: row.fare_details?.total_amount,
        payment_mode: row.payment_mode,
        wallet_id: row.wallet_id,
        request_time: row.request_time,
        trip_status: row.delivery_status,
        isCalledOff: isDroppedByVendor(row),
        onPress: () => NavigationService.push('FoodOrderDetail', { order: row }),
      }),
    }),
  },
}
