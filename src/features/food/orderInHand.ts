import { type Id, isSameId } from '#/base/ids'
import {
  ORDER_STATUS_ASSIGNED,
  ORDER_STATUS_DELIVERED,
  RIDE_ALREADY_COMPLETED,
  TRIP_TYPE_FOOD_DELIVERY,
  VENDOR_STATUS_READY,
} from '#/config/codes/Constants'
import type { JobNewsName } from '#/core/liveEvents'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { FoodOrder } from '#/core/records/food'
import { store } from '#/core/store/store'
import type { JobEvent } from '#/jobs/concernsJob'
import { dropJob, keepJob, storedJob } from '#/live/inHand/heldJobs'
import { isListed, listJob } from '#/live/inHand/listedJobs'
import { loseJob, sayOnScreen } from '#/live/inHand/parting'
import { putRoadAside } from '#/live/inHand/roads'
import { driverIn, standingAfter, standingOf, type Told } from '#/live/inHand/standing'
import { openWorkOrHome } from '#/live/inHand/workScreens'
import { sendUnsentRoads } from '#/live/location/sendRoads'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { type StringKey, Strings } from '#/strings/Strings'
import { showFlashMessage } from '#/ui/dialogs/toasts'

// A courier may carry several orders. The store has the one that he opened last, and its screens all show that record.

/** The message for the driver when an order of his is cancelled, by the live event. */
export const CANCELLATIONS = {
  DELonVendorCancel: 'Order cancelled by Vendor',
  DELonVendorReject: 'Order cancelled by Vendor',
  DELonAdminCancel: 'Order cancelled by Admin',
  DELonUserCancel: 'Order cancelled by user',
} satisfies Partial<Record<JobNewsName, string>>

export const CANCELLATION_EVENTS = Object.keys(CANCELLATIONS) as (keyof typeof CANCELLATIONS)[]

export const hasSameOrderId = (event: JobEvent | undefined, id: Id): boolean =>
  isSameId(event?.details?.id, id)

export const orderName = (id: Id) => ({ type: TRIP_TYPE_FOOD_DELIVERY, id })

export const statusOf = (order: Partial<FoodOrder>): number => Number(order.delivery_status)

/**
 * The stored record of this order. Returns nothing if the store has another job or none, or if the phone only knows that
 * the order is the driver's.
 */
export function storedOrder(id: Id): FoodOrder | undefined {
  const order = storedJob<FoodOrder>(TRIP_TYPE_FOOD_DELIVERY, id)
  return order && statusOf(order) ? order : undefined
}

export const isReady = (order: Partial<FoodOrder>): boolean =>
  Number(order.vendor_status) === VENDOR_STATUS_READY

/**
 * Stores this order as the one in hand. A reply may be older than the last step or event, or even than the driver's
 * accept, so the status never goes back.
 */
export function keepOrder(order: FoodOrder): void {
  const stored = storedOrder(order.id)
  const delivery_status = Math.max(ORDER_STATUS_ASSIGNED, statusOf(order) || 0, statusOf(stored ?? {}) || 0)
  const ready = stored && isReady(stored) && { vendor_status: VENDOR_STATUS_READY }
  const kept: FoodOrder = { ...stored, ...order, delivery_status, ...ready }
  keepJob(TRIP_TYPE_FOOD_DELIVERY, kept, delivery_status)
}

/**
 * Changes these fields of the order, unless the driver no longer has it: a late reply must not bring a finished order back.
 * If he works on another job meanwhile, only the order's status is kept. The id stays as the server's record has it: a notice
 * names an order by a text, and a list by a number. If each screen wrote what it was opened with, the others would take that
 * for another order and load it anew.
 */
export function changeOrder(id: Id, change: Partial<FoodOrder>): void {
  const order = orderName(id)
  const stored = storedOrder(id)
  if (stored) keepOrder({ id: stored.id, ...change })
  else if (isListed(order) && statusOf(change)) listJob({ ...order, status: statusOf(change) })
}

/** Call this when the server has closed the order. The phone keeps the driven road until the server has received it. */
export function noteDelivery(id: Id): void {
  putRoadAside(orderName(id))
  dropJob(orderName(id))
  sendUnsentRoads()
}

/**
 * The order is over. If the screen with this key is still open, the driver gets his other work instead, or his home.
 */
export function leaveOrder(screenKey: string): void {
  if (NavigationService.isOpen({ key: screenKey })) openWorkOrHome()
}

/** What the driver reads on the screen of an order if its loss comes to light only there. */
const LOSS_NOTICES: { readonly [Words in StringKey]?: string } = {
  order_cancelled_by_vendor: CANCELLATIONS.DELonVendorCancel,
  order_cancelled_by_customer: CANCELLATIONS.DELonUserCancel,
  order_cancelled_admin: CANCELLATIONS.DELonAdminCancel,
}

export type Reader = {
  /** The screen that closes if the order is over. */
  screenKey: string
  /** Whether the answer still counts when it comes. */
  isWanted(): boolean
  /** Called with the server's record if the order is still running. */
  onRead(order: FoodOrder): void
  /** Called if the order is delivered. If this is missing, the screen closes. */
  onDelivered?(): void
  onFailure?(): void
}

/** Loads an order and takes over what the server says, above all whether it is still this driver's. */
export function readOrder(given: FoodOrder, { screenKey, isWanted, onRead, onDelivered, onFailure }: Reader) {
  const { id } = given
  const name = orderName(id)
  function close(notice: string | undefined): void {
    leaveOrder(screenKey)
    if (notice) sayOnScreen(name, notice, showFlashMessage)
  }
  function closeDelivered(): void {
    noteDelivery(id)
    close(Strings.order_delivered_msg)
  }
  /** Ends an order that is no longer this driver's. */
  function follow({ standing, words }: Told, isDelivered: boolean) {
    // Another courier may have delivered it.
    if (isDelivered && standing === 'done') return (onDelivered ?? closeDelivered)()
    if (standing === 'lost') loseJob(name, { reason: words && Strings[words] })
    else dropJob(name)
    close(words && (LOSS_NOTICES[words] ?? Strings[words]))
  }
  FoodDeliveryApi.getTripDetails(
    id,
    ({ order }) => {
      if (!isWanted()) return
      const told = standingOf(name, order, true)
      if (told && told.standing !== 'his') return follow(told, statusOf(order) === ORDER_STATUS_DELIVERED)
      // Customer and vendor are not in the server's record: the phone has loaded them separately. A record that is
      // older than the driver's accept does not name him.
      const { user, vendor } = storedOrder(id) ?? given
      onRead({
        ...order,
        id: order.id ?? id,
        user,
        vendor,
        partner_id: driverIn(order) ?? store.getState().session.user?.id,
      })
    },
    (_message, errorCode) => {
      if (!isWanted()) return
      const told = standingAfter(name, errorCode, true)
      if (told) follow(told, errorCode === RIDE_ALREADY_COMPLETED)
      else onFailure?.()
    },
  )
}
