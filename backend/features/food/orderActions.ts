/*
 * Lets the desk play the customer and the vendor of food orders, and shows the orders in a table.
 * A request books an order and then announces it in the chosen way. A vendor step changes the
 * kitchen status first and then tells the courier. The keys of ways and vendorSteps are also the
 * choices offered at the desk, so renaming a key changes the choice.
 */
import { serviceAreaAt } from '../../core/areas.ts'
import { publish } from '../../core/broker.ts'
import { companyIn } from '../../core/company.ts'
import type { DeskAction } from '../../core/DeskAction.ts'
import type { Panel } from '../../core/Feature.ts'
import type { World } from '../../core/World.ts'
import { steer } from '../../jobs/autopilot.ts'
import { stageOf } from '../../jobs/Job.ts'
import { callOff, jobNamed, LAST, requestAction, withoutJob } from '../../jobs/jobActions.ts'
import { offer, tell } from '../../jobs/offers.ts'
import type { Order } from './orders.ts'
import { bookOrder, cook, foodService, KITCHEN, ordersIn, prepare, recordOf } from './orders.ts'
import { vendors } from './vendors.ts'

/**
 * The ways in which a courier can hear of an order: what each changes in the booking, and how the order is announced.
 */
const ways = {
  'as an offer': { booking: {}, announce: offer },
  'in the list of open orders': {
    booking: { isBroadcast: true, isAccepted: false },
    // The message goes to the service area of the pickup and carries only the id. The order gets
    // its final driver when a courier takes it from the list.
    announce: (world: World, { id, booking }: Order) =>
      publish(world, `servicearea/${companyIn(world).id}/${serviceAreaAt(booking.pickup)}`, { id }),
  },
  'in his own list': {
    booking: { isAccepted: true },
    // The order is booked as accepted already, so no courier's step from offered to accepted will
    // start the kitchen. That is why cook is called here.
    announce(world: World, order: Order) {
      steer(world, order.driver)
      cook(world, order)
      return tell(world, order, 'DELonMultiAssign')
    },
  },
}

const request = requestAction({
  service: foodService.type,
  name: 'food-request',
  label: 'Let a customer order',
  fields: { pickup: 'The Copper Pot', way: 'as an offer', unpaid: 'N', noContact: 'N' },
  labels: {
    rider: 'customer',
    pickup: 'vendor',
    way: 'reaches the courier',
    unpaid: 'card not charged yet',
    noContact: 'no contact',
  },
  choices: { pickup: vendors.map(({ place }) => place.name), way: Object.keys(ways) },
  // The booking part of the chosen way is spread last and so overrides the general booking. The
  // unpaid wish counts only with a card: on a cash order it would block the delivery until
  // somebody used food-pay.
  async run(world, driver, booking, fields) {
    const way = ways[fields.way as keyof typeof ways]
    const order = bookOrder(
      world,
      driver,
      { ...booking, ...way.booking },
      {
        noContact: fields.noContact === 'Y',
        isUnpaid: fields.unpaid === 'Y' && booking.payment === 'card',
      },
    )
    // The record is read after the announcement, so it shows the state that this has left behind.
    await way.announce(world, order)
    return recordOf(order)
  },
})

/**
 * For events by which the vendor cancels the order, or lets it pass without an answer. The courier loses the order
 * either way, but only a cancelled order gets another delivery status.
 */
const dropping = (event: string, kitchen: 'cancelled' | 'late') => (world: World, order: Order) => {
  // Both codes, 4 and 5, reach KITCHEN.cancelled, so foodService takes the order as cancelled by
  // the vendor from here on. It is set before the courier is told, so that the order already has
  // its new state by then.
  order.details.vendor_status = KITCHEN[kitchen]
  if (kitchen === 'cancelled') callOff(world, order, 'missed')
  else steer(world, order.driver)
  return tell(world, order, event)
}

/**
 * prepare never moves the kitchen backwards, so accepting an order that is ready changes nothing.
 * A cancelled and a late order send the same event, and only the vendor status tells them apart.
 */
const vendorSteps = {
  accepts: (world: World, order: Order) => prepare(world, order, 'preparing'),
  'has it ready': (world: World, order: Order) => prepare(world, order, 'ready'),
  rejects: dropping('DELonVendorReject', 'cancelled'),
  cancels: dropping('DELonVendorCancel', 'cancelled'),
  'does not answer in time': dropping('DELonVendorCancel', 'late'),
}

/** Only the vendor's actions are here. The customer and the administrator cancel an order like any other job. */
export const orderActions: DeskAction[] = [
  {
    ...request,
    fields(world) {
      // An order has no stops on the way, and is not booked for later.
      const { stop: _stop, scheduled: _scheduled, ...fields } = request.fields(world)
      return fields
    },
  },
  {
    name: 'food-vendor',
    label: 'Act as the vendor',
    fields: () => ({ order: LAST, vendor: 'has it ready' }),
    choices: { vendor: Object.keys(vendorSteps) },
    hindrance: withoutJob(foodService),
    async run(world, { order: id, vendor }) {
      const order = jobNamed(world, id, foodService)
      await vendorSteps[vendor as keyof typeof vendorSteps](world, order)
      return recordOf(order)
    },
  },
  {
    name: 'food-pay',
    label: 'Pay by card as the customer',
    fields: () => ({ order: LAST }),
    // One unpaid order is enough to make the action available, whatever its stage.
    hindrance: world =>
      ordersIn(world).some(({ details }) => details.isUnpaid) ? undefined : 'Nothing is unpaid',
    // Clearing the flag is the whole payment. After it, deliver no longer refuses the order for
    // this reason, and the record of a card order shows payment_done as 1. The courier gets no
    // event.
    run(world, { order }) {
      jobNamed(world, order, foodService).details.isUnpaid = false
    },
  },
]

export const orderPanel: Panel = {
  title: 'Orders',
  columns: ['Number', 'Vendor', 'Kitchen', 'Stage', 'Bill', 'To the vendor', 'To the customer', 'Stars'],
  // ordersIn gives the oldest first, so the reversed copy puts the newest order on top.
  rows: world =>
    ordersIn(world)
      .toReversed()
      .map(order => {
        const { vendor, vendor_status, bill, driven } = order.details
        // Finds the name for a status code: 3 becomes ready. A code without a name would leave the
        // cell empty.
        const [kitchen = ''] = Object.entries(KITCHEN).find(([, code]) => code === vendor_status) ?? []
        // The distances exist only after the delivery, and the stars only after a rating. Until
        // then the cells are empty, while a measured 0 still shows as 0.
        const results = [driven?.pickup, driven?.delivery, order.rating?.stars].map(value => value ?? '')
        return [order.id, vendor.record.title, kitchen, stageOf(order), bill.total_amount, ...results]
      }),
}
