import { useEffect, useMemo, useState } from 'react'
import { type Id, isSameId } from '#/base/ids'
import { ORDER_STATUS_ASSIGNED, TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { FoodOrder, FoodVendor } from '#/core/records/food'
import { store } from '#/core/store/store'
import { CANCELLATION_EVENTS, orderName } from '#/features/food/orderInHand'
import { useEvents } from '#/jobs/useEvents'
import { acceptJob } from '#/live/inHand/acceptJob'
import { isBehindAnother, mayChoose } from '#/live/inHand/heldJobs'
import { listJob } from '#/live/inHand/listedJobs'
import { tellOfOwn } from '#/live/inHand/missedNews'
import { openNewJob, refuseChoice } from '#/live/inHand/workScreens'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { type PageSource, usePagedList } from '#/ui/lists/usePagedList'
import { useOnReturn } from '#/ui/screen/useOnReturn'

const NEWS_OF_OWN_ORDERS = [
  'DELacceptOrder',
  'DELonMultiAssign',
  'DELonVendorPrepared',
  ...CANCELLATION_EVENTS,
] as const

const FIRST_PAGE = { start: 0, limit: 20 }

const driverId = () => store.getState().session.user?.id ?? ''

type OnOrders = (orders: FoodOrder[] | undefined) => void

function getMyOrder(onOrders: OnOrders, onError: () => void): void {
  FoodDeliveryApi.getCurrentOrderAPI(
    { driver_id: driverId() },
    reply => onOrders(reply?.current_orders),
    onError,
  )
}

function getNewOrders(areaId: Id | undefined, onOrders: OnOrders, onError: () => void): void {
  const region = store.getState().session.current_location?.region
  const where = areaId
    ? { service_area_id: areaId }
    : region && { latitude: region.latitude, longitude: region.longitude }
  FoodDeliveryApi.getMyOrderAPI(
    { ...FIRST_PAGE, driver_id: driverId(), ...where },
    reply => onOrders(reply?.orders),
    onError,
  )
}

/** The vendors of all orders that the list has had, by the id in their orders. Each one is loaded until it is known. */
function useVendorCache() {
  const [vendors, setVendors] = useState<ReadonlyMap<string, FoodVendor>>(new Map())
  const [resolveVendors] = useState(() => {
    const asked = new Set([''])
    function ask(id: string): void {
      const forget = () => asked.delete(id)
      asked.add(id)
      FoodDeliveryApi.getVendorDetails(
        id,
        vendor => (vendor ? setVendors(known => new Map(known).set(id, vendor)) : forget()),
        forget,
      )
    }
    return (orders: FoodOrder[]) => {
      for (const { vendor_id = '' } of orders) if (!asked.has(String(vendor_id))) ask(String(vendor_id))
    }
  })
  return { vendors, resolveVendors }
}

export type OrderListProps = {
  serviceAreadID?: Id
  /** Lists the orders that the driver carries, not those that he can accept. */
  isFromCurrentOrder?: boolean
  /** Called with all vendors of the list, each of them once. */
  setVendorList?: (vendors: FoodVendor[]) => void
  /** The `user_id` of a vendor. Then only his orders show. */
  selectedVendorId?: Id
}

export function useOrderList({
  serviceAreadID,
  isFromCurrentOrder,
  setVendorList,
  selectedVendorId,
}: OrderListProps) {
  const { vendors, resolveVendors } = useVendorCache()
  /** The orders whose accept has no answer yet. */
  const [accepting, setAccepting] = useState<readonly Id[]>([])

  const source = useMemo<PageSource<FoodOrder>>(
    () => ({
      idOf: ({ id }) => id,
      ask(_page, onPage, onError) {
        function onOrders(rows: FoodOrder[] = []): void {
          // The orders show before their vendors have loaded: another courier may take an open order, and a customer
          // waits for a running one.
          resolveVendors(rows)
          onPage({ rows, isLast: true })
        }
        if (isFromCurrentOrder) getMyOrder(onOrders, onError)
        else getNewOrders(serviceAreadID, onOrders, onError)
      },
    }),
    [isFromCurrentOrder, serviceAreadID, resolveVendors],
  )
  const list = usePagedList(source)
  const { reload } = list

  useEffect(() => setVendorList?.([...vendors.values()]), [vendors, setVendorList])
  useEvents(['catch_up', ...(isFromCurrentOrder ? NEWS_OF_OWN_ORDERS : [])], reload)
  // The driver may come back from the other tab, or from an order that has changed meanwhile.
  useOnReturn(reload)

  // The list counts as the same one if a tapped notice has opened it anew.
  const here = () => NavigationService.getScreen()?.name

  function onOpen(trip: FoodOrder): void {
    if (mayChoose()) NavigationService.navigate('FoodLiveTask', { trip, fromHome: true })
    else refuseChoice()
  }

  async function onAccept(order: FoodOrder): Promise<void> {
    const { id, customer_id, order_number: number } = order
    const freeButton = () => setAccepting(ids => ids.filter(one => !isSameId(one, id)))
    setAccepting(ids => [...ids, id])
    const from = here()
    const step = {
      _path: id,
      is_from_broadcast: 'Y',
      delivery_status: ORDER_STATUS_ASSIGNED,
      driver_id: driverId(),
      user_id: customer_id,
    } as const
    const outcome = await acceptJob(
      orderName(id),
      (...answers) => FoodDeliveryApi.updateTripStatus(step, ...answers),
      { number, onSilence: freeButton },
    )
    freeButton()
    if (outcome?.standing !== 'his') return
    const job = { id, number, status: ORDER_STATUS_ASSIGNED, type: TRIP_TYPE_FOOD_DELIVERY }
    listJob(job)
    // A request may have opened another screen meanwhile.
    if (here() !== from) {
      if (outcome.isFoundOut) tellOfOwn('given', job)
    } else if (isBehindAnother(job)) openNewJob(job)
    else onOpen(order)
    EventBus.post('DELacceptOrder', order)
    list.changeRows(rows => rows.filter(row => !isSameId(row.id, id)))
  }

  const isAccepting = ({ id }: FoodOrder) => accepting.some(one => isSameId(one, id))

  const rows = list.rows
    .filter(({ vendor_id }) => selectedVendorId === undefined || isSameId(vendor_id, selectedVendorId))
    .map((order): FoodOrder => ({ ...order, vendor: vendors.get(String(order.vendor_id)) }))
  return { list: { ...list, rows }, onOpen, isAccepting, onAccept }
}
