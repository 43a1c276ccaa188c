import type { LocationFix } from '#/base/geo'
import { ORDER_STATUS_ARRIVED, ORDER_STATUS_ASSIGNED, VENDOR_STATUS_READY } from '#/config/codes/Constants'
import { type EventListeners, listenToAll } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { FoodOrder } from '#/core/records/food'
import { notesOf } from '#/core/store/jobNotes'
import {
  CANCELLATION_EVENTS,
  CANCELLATIONS,
  changeOrder,
  hasSameOrderId,
  keepOrder,
  leaveOrder,
  orderName,
  readOrder,
  statusOf,
  storedOrder,
} from '#/features/food/orderInHand'
import type { JobEvent } from '#/jobs/concernsJob'
import { createReadingTimes } from '#/jobs/OnTrip/createReadingTimes'
import { noRoad, type Stop } from '#/jobs/OnTrip/createRoad'
import { createWay } from '#/jobs/OnTrip/createWay'
import { increaseLocationFrequency, startMQTTService } from '#/live/channel/LiveChannelService'
import { jobNotices } from '#/live/events/jobNotices'
import { sayOnScreen } from '#/live/inHand/parting'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { tripApi } from '#/net/clients/tripApi'
import { pauseBefore } from '#/platform/reachability'
import { createScreenState } from '#/ui/createScreenState'
import { showFlashMessage } from '#/ui/dialogs/toasts'

/** Counted, because a screen that closes still exists for a moment next to the one that follows it. */
let shownOrders = 0

function nextStop(order: FoodOrder): Stop {
  const { vendor, delivery_location_details: customer } = order
  const status = statusOf(order)
  return status >= ORDER_STATUS_ASSIGNED && status <= ORDER_STATUS_ARRIVED
    ? { latitude: vendor?.latitude, longitude: vendor?.longitude }
    : { latitude: customer?.delivery_latitude, longitude: customer?.delivery_longitude }
}

/** Follows one order while the screen with this key shows it: loads it, listens to its events, and shows the way. */
export function createLiveOrder(given: FoodOrder, screenKey: string) {
  const { id } = given
  const screen = createScreenState({ ...noRoad, hasFailed: false })
  const way = createWay('FoodLiveTask', screen.write)
  const times = createReadingTimes(getOrderDetails)
  let isOpen = false
  let wasInHand = !!storedOrder(id)
  /** How many times in a row the calls were repeated without success. */
  let repeats = 0

  /**
   * Whether the driver has ended the order, and the server has not refused that. The delivery's screen above this one then
   * finds out how the order stands.
   */
  const isBeingEnded = () =>
    !!notesOf(orderName(id)).end && NavigationService.getScreen()?.name === 'FoodDeliverDetail'

  const isFollowed = () => isOpen && (!wasInHand || !!storedOrder(id))

  function getPathDirections(fix?: LocationFix): void {
    const order = storedOrder(id)
    if (!order) return
    way.lead(nextStop(order), fix)
  }

  /** Loads the order again until it is there with its vendor and its customer: without them the driver cannot go on. */
  function tryAgain(): void {
    if (!isFollowed()) return
    times.askLater(() => {
      repeats++
      getOrderDetails()
    }, pauseBefore(repeats))
  }

  function attach(found: Partial<FoodOrder>): void {
    if (!isFollowed()) return
    changeOrder(id, found)
    getPathDirections()
  }

  function follow(order: FoodOrder): void {
    const { user, vendor, customer_id, vendor_id } = order
    keepOrder(order)
    wasInHand = true
    getPathDirections()
    const isCustomerMissing = !user && !!customer_id
    // The offer only tells where the vendor is.
    const isVendorMissing = !vendor?.user_id && !!vendor_id
    if (isCustomerMissing) tripApi.getTripUser(customer_id, reply => attach({ user: reply.user }), tryAgain)
    if (isVendorMissing)
      FoodDeliveryApi.getVendorDetails(vendor_id, found => attach({ vendor: found }), tryAgain)
    if (!isCustomerMissing && !isVendorMissing) repeats = 0
  }

  /** Loads the order, even if it is stored: the vendor may have finished it while no screen listened. */
  function getOrderDetails(): void {
    times.stopWaiting()
    if (!isFollowed()) return
    readOrder(given, {
      screenKey,
      isWanted: () => isFollowed() && !isBeingEnded(),
      onRead: follow,
      onFailure() {
        screen.write({ hasFailed: true })
        tryAgain()
      },
    })
  }

  const onCancelled = (key: keyof typeof CANCELLATIONS) => (event: JobEvent | undefined) => {
    if (event?.details?.id == null) return getOrderDetails()
    if (!hasSameOrderId(event, id)) return
    isOpen = false
    // This also shows the notice. Once the next job has taken the order's place, it would be too late for that.
    jobNotices[key](event)
    leaveOrder(screenKey)
    sayOnScreen(orderName(id), CANCELLATIONS[key], showFlashMessage)
  }

  const listeners: EventListeners = {
    ...Object.fromEntries(CANCELLATION_EVENTS.map(key => [key, onCancelled(key)])),
    DELonVendorPrepared(event) {
      if (!hasSameOrderId(event, id)) return
      // The status is set at once, because a reply that is still on its way may show the order as it was before.
      if (storedOrder(id)) changeOrder(id, { vendor_status: VENDOR_STATUS_READY })
      else getOrderDetails()
    },
    DELonApproaching(event) {
      if (hasSameOrderId(event, id)) getOrderDetails()
    },
    current_location: getPathDirections,
    ...times.listeners,
  }

  return {
    screen,
    getOrderDetails,
    getPathDirections,
    onMapRef: way.attach,

    /** Returns the function that closes the screen. */
    open(): () => void {
      isOpen = true
      shownOrders++
      startMQTTService()
      increaseLocationFrequency(true)
      getOrderDetails()
      times.startPolling()
      const stopListening = listenToAll(`${screenKey} ${id}`, listeners)
      return () => {
        isOpen = false
        times.stop()
        stopListening()
        if (--shownOrders === 0) increaseLocationFrequency(false)
      }
    },
  }
}
