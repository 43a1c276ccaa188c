/*
 * Answers the courier's calls about food orders, from the open list and the offer to the delivery
 * and the history. Most calls that name an order go through forOrder, which hands the order to a
 * small answer function. Status changes go through takeOrStep, which can first give an open order
 * to the courier who asks. The deliver call books the fee and settles the customer's wallet. The
 * answers change the order itself, so the lists and the desk's table show the new state at once.
 */
import { serviceAreaAt } from '../../core/areas.ts'
import { type Driver, worksFor } from '../../core/drivers.ts'
import type { ApiRequest } from '../../core/http.ts'
import { refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'
import type { World } from '../../core/World.ts'
import { sumOfMoney } from '../../core/wallets.ts'
import type { JobAnswer } from '../../jobs/answers.ts'
import { acknowledge, ending, forJobOf, takeStep } from '../../jobs/answers.ts'
import { isOver, runningJobs, stageOf } from '../../jobs/Job.ts'
import { complete } from '../../jobs/ledger.ts'
import { type Choice, listing, pageOf } from '../../jobs/lists.ts'
import { metresBetween } from '../../jobs/offers.ts'
import { keepingPath } from '../../jobs/pathPictures.ts'
import type { Order, OrderDetails } from './orders.ts'
import {
  cashOf,
  cook,
  foodService,
  historyRowOf,
  KITCHEN,
  ordersIn,
  recordOf,
  walletPartOf,
} from './orders.ts'
import { vendors } from './vendors.ts'

type Params = ApiRequest['params']

/**
 * foodService lists both order_id and delivery_trip_id as names of the id, and the deliver route
 * uses the second.
 */
const forOrder = (answer: JobAnswer<OrderDetails>) => forJobOf(foodService, answer)

/** In metres. A courier who asks for open orders by his position gets those within this distance. */
const NEARBY = 3000

/**
 * isBroadcast only says how the order was sent out, so the stage has to tell whether it is still
 * free.
 */
const isOpen = (order: Order) => order.booking.isBroadcast && stageOf(order) === 'offered'

/**
 * The old stage is read first because takeStep changes the order, and the last check needs both
 * stages.
 */
const step = forOrder((order, params, world, request) => {
  const from = stageOf(order)
  const wanted = foodService.stages[Number(params.delivery_status)]
  // Only the pickup waits for the kitchen. A courier can accept the order and arrive while the
  // vendor is still preparing it. A status number of 7 means in progress here.
  if (from === 'arrived' && wanted === 'in progress' && order.details.vendor_status !== KITCHEN.ready)
    return refusal('The order is not ready')
  const reply = takeStep(order, params, world, request)
  // Comparing the stages before and after starts the kitchen only on a real acceptance. A refused
  // step or a repeated one does not start it again.
  if (from === 'offered' && stageOf(order) === 'accepted') cook(world, order)
  return reply
})

/** Takes a step of an order. If the order is still open to all, it now belongs to the courier who asks for it. */
function takeOrStep(world: World, request: ApiRequest, driver: Driver) {
  const { order_id, is_from_broadcast } = request.params
  // An unknown id is not answered here: the request goes on to step in any case.
  const order = ordersIn(world).find(({ id }) => String(id) === order_id)
  // The driver must change before step runs, so that the step is taken for the new courier. isOpen
  // is false after an acceptance, so a later request cannot take the order from him.
  if (order && isOpen(order) && is_from_broadcast === 'Y') order.driver = driver
  return step(world, request, driver)
}

/** The courier earns the delivery fee. The rest of the bill goes to the vendor. */
const deliver = ending<OrderDetails>((order, params, world) => {
  const { details, booking } = order
  // This comes before any change, so the same call can be repeated once the desk's food-pay action
  // has cleared the flag.
  if (details.isUnpaid) return refusal('The customer has not paid')
  // This must be computed before complete, which changes the balance that walletPartOf reads. If
  // the wallet pays, a bill of 21 turns a balance of 30 into 9, and one of 10 into 0, since the
  // wallet never gives more than it holds. Without a wallet payment the part is 0.
  const balance = sumOfMoney([booking.rider.balance, -walletPartOf(order)])
  // The measured distances go into the history and the desk's table, but they do not change the
  // pay: the fee was fixed when the order was booked.
  details.driven = { pickup: Number(params.pickup_distance), delivery: Number(params.delivery_distance) }
  complete(world, order, { amount: details.bill.delivery_charge, distance: details.driven.delivery })
  // `complete` has taken only the fee from the customer's wallet, but the wallet pays for the goods, too.
  booking.rider.balance = balance
  return success({ order_id: order.id })
})

function isInReach(
  { booking: { pickup } }: Order,
  { service_area_id, latitude, longitude }: Params,
): boolean {
  // A service area decides alone, and the position counts only when no area is given.
  if (service_area_id) return serviceAreaAt(pickup) === Number(service_area_id)
  return metresBetween(pickup, { latitude: Number(latitude), longitude: Number(longitude) }) <= NEARBY
}

/** The courier's past orders, the newest first, including those that he has refused. */
const answeredOrders: Choice = orders =>
  orders.filter(order => stageOf(order) !== 'missed' && isOver(order)).toReversed()

/**
 * The constant type keeps the method as the literal GET when it is spread into a route, not as any
 * string.
 */
const ask = { method: 'GET' } as const
const post = { method: 'POST' } as const

/** The calls with which a courier handles an order, from the offer to the history. */
export const orderRoutes: Route[] = [
  { ...ask, path: 'v3.2/delivery/:order_id', answer: forOrder(order => success({ order: recordOf(order) })) },
  {
    method: 'PUT',
    path: 'v3.2/delivery/:order_id',
    needs: ['delivery_status', 'driver_id', 'user_id'],
    isAboutRider: true,
    answer: takeOrStep,
  },
  {
    ...post,
    path: 'v3.2/delivery/driver_acknowledge',
    needs: ['driver_id', 'order_id'],
    answer: forOrder(acknowledge),
  },
  {
    ...ask,
    path: 'v3.2/vendor/:vendor_id',
    answer(_, { params }) {
      const vendor = vendors.find(({ record }) => String(record.user_id) === params.vendor_id)
      return vendor ? success(vendor.record) : refusal('There is no such vendor')
    },
  },
  {
    ...ask,
    path: 'v3.2/order/items/:order_id',
    answer: forOrder(({ details }) => success({ order_items: details.vendor.basket })),
  },
  {
    ...ask,
    path: 'v3.2/delivery/collect_cash',
    needs: ['order_id'],
    answer: forOrder(order => success({ cash_amount: cashOf(order) })),
  },
  {
    ...post,
    path: 'v3.2/delivery/deliver',
    needs: [
      'delivery_trip_id',
      'driver_id',
      'delivery_distance',
      'pickup_distance',
      'dropoff_location',
      'dropoff_latitude',
      'dropoff_longitude',
    ],
    answer: forOrder(deliver),
  },
  {
    ...post,
    path: 'v3.2/delivery/trip_image',
    needs: ['order_id'],
    answer: forOrder(keepingPath('delivery_path')),
  },
  {
    ...ask,
    path: 'v3.2/order/list',
    needs: ['driver_id'],
    takesNoMore: true,
    // runningJobs can hold jobs of other services, so the filter starts from the food orders,
    // which also keeps the oldest first. includes compares the objects themselves, not their ids.
    answer(world, _, driver) {
      const running = runningJobs(world, driver)
      return success({
        current_orders: ordersIn(world)
          .filter(order => running.includes(order))
          .map(recordOf),
      })
    },
  },
  {
    ...ask,
    path: 'v3.2/order/broadcast',
    needs: ['start', 'limit', 'driver_id'],
    // A courier who does not work for food gets an empty page, not a refusal. The filter runs
    // before the paging, so start and limit count only orders that he can take.
    answer(world, { params }, driver) {
      const isOpenToHim = (order: Order) =>
        worksFor(driver, SERVICE.food) && isOpen(order) && isInReach(order, params)
      const orders = ordersIn(world).filter(isOpenToHim)
      return success(pageOf(orders, params, 'orders', recordOf))
    },
  },
  {
    ...ask,
    path: 'v3.2/delivery/history',
    needs: ['start', 'limit', 'start_date', 'end_date', 'user_id'],
    answer: listing(foodService, answeredOrders, 'history', historyRowOf),
  },
]
