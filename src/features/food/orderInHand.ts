import { type Id, isSameId } from '#/base/ids'
import {
  ORDER_STATUS_ADMIN_CANCELLED,
  ORDER_STATUS_ASSIGNED,
  ORDER_STATUS_COMPLETED,
  ORDER_STATUS_DELIVERED,
  ORDER_STATUS_PROCESSING,
  ORDER_STATUS_USER_CANCELLED,
  RIDE_ALREADY_ACCEPTED,
  RIDE_ALREADY_COMPLETED,
  TRIP_TYPE_FOOD_DELIVERY,
  VENDOR_STATUS_CANCELLED,
  VENDOR_STATUS_CANCELLED_TIMER,
  VENDOR_STATUS_READY,
} from '#/config/codes/Constants'
import type { JobNewsName } from '#/core/liveEvents'
import { navigationRef } from '#/core/navigation/NavigationService'
import type { FoodOrder } from '#/core/records/food'
import { store } from '#/core/store/store'
import type { TripPathRecord } from '#/core/store/TripSlice'
import type { JobEvent } from '#/jobs/concernsJob'
import type { ReadStanding } from '#/jobs/RequestPopup/standing'
import { dropOrder, endedJob, isBusy, keepJob, storedJob } from '#/live/inHand/heldJobs'
import { isAnothers, isLostBy } from '#/live/inHand/ownership'
import { returnToWork } from '#/live/inHand/returnToWork'
import { keepUnsentRoads, pathOf, unsentRoads } from '#/live/inHand/roads'
import { tellLoss } from '#/live/inHand/tellLoss'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { type StringKey, Strings } from '#/strings/Strings'
import { showFlashMessage } from '#/ui/dialogs/toasts'

// A courier may carry several orders. The store holds the one that he opened last, and its screens all draw from there.

/** By live event: what the driver reads when an order that he has taken is cancelled. */
export const CANCELLATIONS = {
  DELonVendorCancel: 'Order cancelled by Vendor',
  DELonVendorReject: 'Order cancelled by Vendor',
  DELonAdminCancel: 'Order cancelled by Admin',
  DELonUserCancel: 'Order cancelled by user',
} satisfies Partial<Record<JobNewsName, string>>

export const CANCELLATION_EVENTS = Object.keys(CANCELLATIONS) as (keyof typeof CANCELLATIONS)[]

export const hasSameOrderId = (event: JobEvent | undefined, id: Id): boolean =>
  isSameId(event?.details?.id, id)

/** Nothing when the store holds another job, or none. */
export const storedOrder = (id: Id) => storedJob<FoodOrder>(TRIP_TYPE_FOOD_DELIVERY, id)

export const statusOf = (order: Partial<FoodOrder>): number => Number(order.delivery_status)

export const isReady = (order: Partial<FoodOrder>): boolean =>
  Number(order.vendor_status) === VENDOR_STATUS_READY

const isDroppedByVendor = ({ vendor_status }: FoodOrder) =>
  [VENDOR_STATUS_CANCELLED, VENDOR_STATUS_CANCELLED_TIMER].includes(Number(vendor_status))

const isOver = (order: FoodOrder): boolean =>
  ORDER_STATUS_COMPLETED.includes(statusOf(order)) || isDroppedByVendor(order)

/** Whether a job of another service runs, or has money to collect. An order must not push it out of the store. */
export function isOnOtherJob(): boolean {
  const ended = endedJob()
  return isBusy() || (!!ended && ended.type !== TRIP_TYPE_FOOD_DELIVERY)
}

/** Makes it the order in hand. A reply may be older than a step or an event, so no status goes back. */
export function keepOrder(order: FoodOrder): void {
  const stored = storedOrder(order.id)
  const delivery_status = Math.max(statusOf(order) || 0, statusOf(stored ?? {}) || 0) || ORDER_STATUS_ASSIGNED
  const ready = stored && isReady(stored) && { vendor_status: VENDOR_STATUS_READY }
  const kept: FoodOrder = { ...stored, ...order, delivery_status, ...ready }
  keepJob(TRIP_TYPE_FOOD_DELIVERY, kept, delivery_status)
}

/** Writes these fields only, and only while the order is in hand: a late reply must not bring a finished one back. */
export function changeOrder(id: Id, change: Partial<FoodOrder>): void {
  if (storedOrder(id)) keepOrder({ ...change, id })
}

/** Reads how an order stands between the server and this courier, as after an accept whose reply was lost. */
export const readStanding =
  (id: Id): ReadStanding =>
  (onAnswer, onFailure) =>
    FoodDeliveryApi.getTripDetails(
      id,
      ({ order }) => {
        const isHis = isSameId(order.partner_id, store.getState().session.user?.id) && !isOver(order)
        if (statusOf(order) === ORDER_STATUS_PROCESSING) onAnswer('open')
        else onAnswer(isHis ? 'his' : 'gone')
      },
      onFailure,
    )

/** A road stays on the phone until the server has taken or refused it. */
function sendRoad(road: TripPathRecord): void {
  const forget = () => keepUnsentRoads(unsentRoads().filter(other => other !== road))
  FoodDeliveryApi.addDeliveryPath(road.trip_id, road.path, forget, (_message, errorCode) => {
    if (errorCode !== undefined) forget()
  })
}

/** Tries once more with the roads whose upload has had no answer. */
export function sendUnsentRoads(): void {
  for (const road of unsentRoads()) sendRoad(road)
}

/** The server has closed the order. Its road waits apart until the server has that, too. */
export function noteDelivery(id: Id): void {
  const driven = pathOf({ id, type: TRIP_TYPE_FOOD_DELIVERY })
  if (driven) {
    keepUnsentRoads([...unsentRoads(), driven])
    sendRoad(driven)
  }
  dropOrder(id)
}

/** Leads the driver on from the screen with this key, whose order is over. */
export function leaveOrder(screenKey: string): void {
  if (navigationRef.getRootState()?.routes.some(({ key }) => key === screenKey)) returnToWork()
}

/** What the driver reads on the page, and among the notices of his phone where somebody has taken the order from him. */
type End = { notice?: string; loss?: StringKey; isLost?: boolean }

const givenAway = (): End => ({ notice: Strings.driver_changed, loss: 'driver_changed' })

function endOf(order: FoodOrder): End {
  if (isDroppedByVendor(order))
    return { notice: CANCELLATIONS.DELonVendorCancel, loss: 'order_cancelled_by_vendor' }
  const ends: { [status: number]: End } = {
    [ORDER_STATUS_USER_CANCELLED]: {
      notice: CANCELLATIONS.DELonUserCancel,
      loss: 'order_cancelled_by_customer',
    },
    [ORDER_STATUS_ADMIN_CANCELLED]: { notice: CANCELLATIONS.DELonAdminCancel, loss: 'order_cancelled_admin' },
  }
  return ends[statusOf(order)] ?? {}
}

/** For an order of whose end, or of whose new courier, the phone had not heard. */
function closeOrder(id: Id, screenKey: string, { notice, loss, isLost = !!loss }: End): void {
  if (isLost) tellLoss({ type: TRIP_TYPE_FOOD_DELIVERY, id }, { words: loss })
  dropOrder(id)
  leaveOrder(screenKey)
  if (notice) showFlashMessage(notice)
}

type Reader = {
  /** Of the screen that is left with an order that is over. */
  screenKey: string
  /** Whether an answer still counts. */
  isWanted(): boolean
  /** The order goes on, as the server has it. */
  onRead(order: FoodOrder): void
  /** In place of leaving it. */
  onDelivered?(): void
  onFailure?(): void
}

/** Asks how an order stands, and takes over all that the server says, first whether it is still this courier's. */
export function readOrder(given: FoodOrder, { screenKey, isWanted, onRead, onDelivered, onFailure }: Reader) {
  const { id } = given
  const close = (end: End) => closeOrder(id, screenKey, end)
  function closeDelivered(): void {
    noteDelivery(id)
    close({ notice: Strings.order_delivered_msg })
  }
  FoodDeliveryApi.getTripDetails(
    id,
    ({ order }) => {
      if (!isWanted()) return
      if (isAnothers(order.partner_id)) close(givenAway())
      else if (statusOf(order) === ORDER_STATUS_DELIVERED) (onDelivered ?? closeDelivered)()
      else if (isOver(order)) close(endOf(order))
      else {
        // What the phone has looked up itself is not in the server's record.
        const { user, vendor } = storedOrder(id) ?? given
        onRead({ ...order, id, user, vendor })
      }
    },
    (_message, errorCode) => {
      if (!isWanted()) return
      if (errorCode === RIDE_ALREADY_COMPLETED) (onDelivered ?? closeDelivered)()
      else if (errorCode === RIDE_ALREADY_ACCEPTED) close(givenAway())
      // Why it is lost, nobody says.
      else if (isLostBy(errorCode)) close({ isLost: true })
      else onFailure?.()
    },
  )
}
