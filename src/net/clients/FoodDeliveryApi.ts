/*
 * Builds each request about food orders by spreading shared rows into `operation` and adding the
 * address, what is sent and how the answer is read. Later keys win, so a row must stand before the
 * keys that replace its values, as `failure` does in `getTripDetails`. The step and the completion
 * change an order, and both carry a look from `looks`, which judges by the order on the server
 * whether a call without a reply has worked. The calls built on `read` only fetch.
 */
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import type { FoodOrder, FoodOrderItem, FoodVendor, PastFoodOrder } from '#/core/records/food'
import { encode } from '#/net/directions/PolylineUtils'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { awaited, data, messageAndCode, operation, params, path, silent } from '#/net/request/operation'
import { jobLooks } from './jobLooks'
import {
  acknowledgement,
  amountToCollect,
  type Dropoff,
  type HistoryPage,
  type JobStep,
  jobEnding,
  jobStep,
  type Page,
  type Paged,
  roadUpload,
  wordOnJob,
} from './jobRows'

/**
 * Stands first in each operation, directly or through `read`, so that a later `baseUrl` can
 * replace it, as in `getVendorDetails`.
 */
const orders = { baseUrl: ApiEndpoints.BASE_URL_DELIVERY } as const

/** For reading an order. If that fails, the screens keep showing what they have. */
const read = { ...orders, ...silent, method: 'get' } as const

/**
 * The second argument translates a food reply into the status and driver that the looks compare. A
 * reply of { order: { delivery_status: 6, partner_id: 7 } } gives status 6 and driver 7. Without
 * an order both are undefined, so the reply proves nothing about the job.
 */
const looks = jobLooks(
  { ...orders, type: TRIP_TYPE_FOOD_DELIVERY, endPoint: ApiEndpoints.API_FOOD_TRIP },
  ({ order }: { order?: FoodOrder }) => ({ status: order?.delivery_status, driver: order?.partner_id }),
)

/**
 * Lets the caller pass the bare id: 3 is sent as { order_id: 3 }.
 */
const byOrder = (orderId: Id) => ({ order_id: orderId })

/** Orders to bring from a restaurant or a shop to the customer. */
export const FoodDeliveryApi = {
  updateTripStatus: operation({
    ...orders,
    ...jobStep,
    endPoint: ApiEndpoints.API_FOOD_TRIP,
    send: params<JobStep & { delivery_status: number; is_from_broadcast?: 'Y' }>,
    lookWhenLate: looks.step('delivery_status'),
  }),

  sendACK: operation({
    ...orders,
    ...acknowledgement,
    endPoint: ApiEndpoints.API_FOOD_DRIVER_ACK,
    send: params<{ driver_id: Id; order_id: Id }>,
  }),

  getTripDetails: operation({
    ...read,
    endPoint: ApiEndpoints.API_FOOD_TRIP,
    send: path,
    answer: data<{ order: FoodOrder }>,
    failure: wordOnJob,
  }),

  getVendorDetails: operation({
    ...read,
    endPoint: ApiEndpoints.API_VENDOR_DETAILS,
    baseUrl: ApiEndpoints.BASE_URL_VENDOR,
    send: path,
    answer: data<FoodVendor>,
  }),

  completeTrip: operation({
    ...orders,
    ...awaited,
    ...jobEnding,
    endPoint: ApiEndpoints.API_FOOD_TRIP_END,
    lookWhenLate: looks.end('delivery_trip_id'),
    send: params<
      Dropoff & {
        /**
         * The completion calls the job's id by this name, not `order_id`, and `looks.end` is given
         * the same name, so change both together.
         */
        delivery_trip_id: Id
        driver_id: Id
        /** With two decimals, as is the next one. */
        delivery_distance: string
        pickup_distance: string
      }
    >,
  }),

  getOrderItemDetails: operation({
    ...read,
    endPoint: ApiEndpoints.API_FOOD_ORDER_ITEMS,
    send: path,
    answer: data<{ order_items?: FoodOrderItem[] }>,
  }),

  /** The orders that the driver has accepted and not delivered yet. */
  getCurrentOrderAPI: operation({
    ...read,
    endPoint: ApiEndpoints.API_DRIVER_CURRENT_ORDER,
    send: params<{ driver_id: Id }>,
    answer: data<{ current_orders?: FoodOrder[] }>,
  }),

  /** The open orders that every driver of an area, or around a place, can accept. */
  getMyOrderAPI: operation({
    ...read,
    endPoint: ApiEndpoints.API_DRIVER_BROADCAST_ORDER,
    send: params<Page & Partial<Coordinates> & { driver_id: Id; service_area_id?: Id }>,
    answer: data<Paged & { orders?: FoodOrder[] }>,
  }),

  getOrdeHistory: operation({
    ...read,
    endPoint: ApiEndpoints.API_ORDER_HISTORY,
    send: params<HistoryPage>,
    answer: data<Paged & { history?: PastFoodOrder[] }>,
    failure: messageAndCode,
  }),

  getRatings: operation({
    ...read,
    endPoint: ApiEndpoints.API_FOOD_TRIP_RATING,
    send: byOrder,
    answer: data<unknown>,
  }),

  addDeliveryPath: operation({
    ...orders,
    ...roadUpload,
    endPoint: ApiEndpoints.API_DELIVERY_TRIP_IMAGE,
    // Callers hand over plain points, and the polyline text is made here. Missing points go to
    // `encode` as undefined, so it has to go on accepting that.
    send: (orderId: Id, points: readonly Coordinates[] | undefined) => ({
      order_id: orderId,
      delivery_path: encode(points),
    }),
    answer: data<unknown>,
  }),

  /** What the customer has to pay in cash. */
  orderCollectCash: operation({
    ...read,
    ...amountToCollect,
    endPoint: ApiEndpoints.API_DELIVERY_CASH_COLLECT,
    send: byOrder,
    answer: data<{ cash_amount: Numeric }>,
  }),
}
