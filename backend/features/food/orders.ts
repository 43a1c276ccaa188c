import type { Driver } from '../../core/drivers.ts'
import { SERVICE } from '../../core/services.ts'
import type { World } from '../../core/World.ts'
import { sumOfMoney } from '../../core/wallets.ts'
import { isAutomatic } from '../../jobs/autopilot.ts'
import type { Recollection } from '../../jobs/history.ts'
import type { Booking, Job, Service } from '../../jobs/Job.ts'
import {
  addressAt,
  driverIdOf,
  isOf,
  isOver,
  jobsIn,
  paymentOf,
  payments,
  stageOf,
  usualSteps,
} from '../../jobs/Job.ts'
import { plan, rounded } from '../../jobs/measures.ts'
import { book, tell } from '../../jobs/offers.ts'
import { type Item, type Vendor, vendors } from './vendors.ts'

export const KITCHEN = { pending: 1, preparing: 2, ready: 3, cancelled: 4, late: 5 }

type Wishes = {
  noContact: boolean
  /** The customer wants to pay by card, and has not paid yet. */
  isUnpaid: boolean
}

export type OrderDetails = Wishes & {
  vendor: Vendor
  vendor_status: number
  bill: ReturnType<typeof billOf>
  /** The distances that the courier's phone has measured, in the company's unit. */
  driven?: { pickup: number; delivery: number }
}

export type Order = Job<OrderDetails>

const TAX = 0.1
const PACKING = 0.5
const FEE = { start: 2, perUnit: 1 }

const priceOf = ({ quantity, item_price, variant, options }: Item) =>
  quantity *
  sumOfMoney([item_price, Number(variant?.price ?? 0), ...options.map(({ option_price }) => option_price)])

/** The bill is known when the customer orders, so the fee follows the planned way, not the one that is driven. */
function billOf(world: World, { basket }: Vendor, { pickup, dropoff }: Booking) {
  const gross_amount = sumOfMoney(basket.map(priceOf))
  const parts = {
    gross_amount,
    total_tax: rounded(world, gross_amount * TAX),
    other_charges: PACKING,
    delivery_charge: rounded(world, FEE.start + FEE.perUnit * plan(world, [pickup, dropoff]).distance),
  }
  return { ...parts, total_amount: sumOfMoney(Object.values(parts)) }
}

/** The part of the bill that the customer's wallet pays. */
export const walletPartOf = (order: Order): number =>
  paymentOf(order).wallet_id ? Math.min(order.booking.rider.balance, order.details.bill.total_amount) : 0

const isCash = (order: Order) => paymentOf(order).payment_mode === payments.cash.payment_mode

export const cashOf = (order: Order): number =>
  isCash(order) ? sumOfMoney([order.details.bill.total_amount, -walletPartOf(order)]) : 0

const itemCountOf = ({ basket }: Vendor) => basket.reduce((count, { quantity }) => count + quantity, 0)

/** The order in the form in which the application reads it. */
export function recordOf(order: Order) {
  const { id, status, booking, details } = order
  const { rider, dropoff, notes } = booking
  return {
    id,
    order_number: id,
    delivery_status: status,
    vendor_status: details.vendor_status,
    vendor_id: details.vendor.record.user_id,
    customer_id: rider.user.id,
    partner_id: stageOf(order) === 'offered' ? null : driverIdOf(order),
    request_time: new Date(order.offered).toISOString(),
    delivery_location_details: {
      delivery_latitude: dropoff.latitude,
      delivery_longitude: dropoff.longitude,
      delivery_address: addressAt(dropoff),
    },
    customer_notes: notes,
    no_contact_delivery: details.noContact,
    ...paymentOf(order),
    payment_done: order.takings || (!isCash(order) && !details.isUnpaid) ? 1 : 0,
  }
}

export function historyRowOf(order: Order) {
  const { order_number, request_time, delivery_status, vendor_status } = recordOf(order)
  const { vendor, bill } = order.details
  const { logo: image, title, address } = vendor.record
  return {
    delivery_request_id: order.id,
    order_number,
    request_time,
    delivery_status,
    vendor_status,
    ...paymentOf(order),
    vendor_details: { image, title, address },
    other_info: { total_items: itemCountOf(vendor) },
    fare_details: bill,
  }
}

function requestOf(order: Order) {
  const { vendor, bill } = order.details
  const { title, address, latitude, longitude } = vendor.record
  return {
    // The event's own id, which is not that of the order.
    id: 900_000 + order.id,
    details: {
      ...recordOf(order),
      request_time_out: order.booking.timeOut,
      total_items: itemCountOf(vendor),
      final_amount: bill.total_amount,
      vendor_details: { location: { title, address, latitude, longitude } },
    },
  }
}

export const foodService: Service<OrderDetails> = {
  type: SERVICE.food,
  idParams: ['order_id', 'delivery_trip_id'],
  statusParam: 'delivery_status',
  stages: {
    1: 'offered',
    2: 'missed',
    3: 'refused',
    4: 'accepted',
    5: 'arriving',
    6: 'arrived',
    7: 'in progress',
    8: 'completed',
    9: 'cancelled by the driver',
    10: 'cancelled by the rider',
    11: 'cancelled by an administrator',
  },
  steps: usualSteps,
  // There is no delivery status for a cancellation by the vendor, so the vendor's status tells it.
  ownStageOf: ({ details }) =>
    details.vendor_status >= KITCHEN.cancelled ? 'cancelled by the vendor' : undefined,
  events: {
    request: 'DELonOrder',
    cancelledByRider: 'DELonUserCancel',
    cancelledByAdmin: 'DELonAdminCancel',
  },
  naming: ({ id }) => ({ details: { id } }),
  requestOf,
  assist: cook,
}

/** All orders, the oldest first. */
export const ordersIn = (world: World): Order[] => jobsIn(world).filter(job => isOf(foodService, job))

/** Books an order. The vendor is the one at the booking's pickup. */
export function bookOrder(
  world: World,
  driver: Driver,
  booking: Booking,
  wishes: Partial<Wishes> = {},
): Order {
  const vendor = vendors.find(({ place }) => place.name === booking.pickup.name)
  if (!vendor) throw new Error(`Nothing is sold at "${booking.pickup.name}"`)
  return book(world, foodService, driver, booking, {
    noContact: false,
    isUnpaid: false,
    ...wishes,
    vendor,
    vendor_status: KITCHEN.pending,
    bill: billOf(world, vendor, booking),
  })
}

/** The vendor accepts the order or has it ready, and the courier is told. */
export async function prepare(world: World, order: Order, status: 'preparing' | 'ready'): Promise<void> {
  if (isOver(order) || order.details.vendor_status >= KITCHEN[status]) return
  order.details.vendor_status = KITCHEN[status]
  await tell(world, order, status === 'ready' ? 'DELonVendorPrepared' : 'DELonVendorAccept')
}

/**
 * In milliseconds after the courier has accepted: when an automatic vendor accepts the order, and when he has it ready.
 */
const KITCHEN_TIMES = [
  ['preparing', 2000],
  ['ready', 10_000],
] as const

/** If the autopilot is on, the vendor does his part without the desk. */
export function cook(world: World, order: Order): void {
  if (!isAutomatic(world)) return
  for (const [status, time] of KITCHEN_TIMES)
    setTimeout(() => prepare(world, order, status).catch(console.error), time).unref()
}

export const pastOrder: Recollection = {
  share: 3,
  book(world, driver, booking, pick) {
    const pickup = pick(vendors.filter(({ place }) => place.name !== booking.dropoff.name)).place
    const order = bookOrder(world, driver, { ...booking, pickup })
    return {
      job: order,
      end() {
        order.details.vendor_status = KITCHEN.ready
        return { ...plan(world, [pickup, booking.dropoff]), amount: order.details.bill.delivery_charge }
      },
    }
  },
}
