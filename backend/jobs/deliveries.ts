import { surgeAt } from '../core/areas.ts'
import { companyIn } from '../core/company.ts'
import type { Driver } from '../core/drivers.ts'
import { typesFor } from '../core/vehicles.ts'
import type { World } from '../core/World.ts'
import { sumOfMoney } from '../core/wallets.ts'
import type { Recollection } from './history.ts'
import type { Booking, Job, Service } from './Job.ts'
import { addressAt, driverIdOf, locationOf, paymentOf } from './Job.ts'
import { plan, rounded } from './measures.ts'
import { book } from './offers.ts'

// A delivery takes a load from a sender to a recipient: a parcel, or cargo.

export const PRICED_BY = { 'distance and time': 1, 'fixed price': 2, meter: 3 } as const

/** Who hands the driver the cash. */
export const payers = { 'the recipient': [0, 1], 'the sender': [1, 0], both: [1, 1] } as const

export type Load = { package_type: string; [measure: string]: unknown }

/** What a sender can choose, besides the way. */
export type Wishes = {
  price: keyof typeof PRICED_BY
  payer: keyof typeof payers
  load: Load
  /** An extra charge for a box, or for a helper. */
  extra: number
  /** The platform's record does not say for which time the job is booked. */
  isUntimed?: boolean
}

/** The proof of a handover: the addresses of its pictures, and the driver's notes. */
export type Proof = { image: string; signature: string; notes: string }

type Way = { distance: number; minutes: number }

export type DeliveryDetails = Wishes & {
  surge: number
  plan: Way
  estimate: number
  proofs: { pickup?: Proof; dropoff?: Proof }
  /** Set once the job is over. */
  fare?: Fare
}

export type Delivery = Job<DeliveryDetails>

/** Everything in which parcel and cargo differ. */
export type DeliveryService = Service<DeliveryDetails> & {
  /** Part of the service's paths, and the beginning of its field names. */
  word: 'parcel' | 'cargo'
  /** Distances are in the company's unit, times in minutes. `scheduling` is charged for booking ahead. */
  prices: Record<'base' | 'minimum' | 'distance' | 'minute' | 'scheduling', number>
  /** The drivers of this service collect the cash before the job ends, so the customer pays the estimated amount. */
  collectsFirst?: boolean
  /** The job in the form in which the application reads it. */
  recordOf(job: Delivery): object
}

/** Per cent. */
const TAX = 5

export type Fare = ReturnType<typeof fareOf>

/** `price` is the amount that the driver has read off his meter. */
export function fareOf(
  world: World,
  { prices }: DeliveryService,
  { booking, details }: Delivery,
  { distance, minutes, tolls = 0, price }: Way & { tolls?: number; price?: number },
) {
  const money = (amount: number) => rounded(world, amount)
  const byDistance = money(distance * prices.distance)
  const byTime = money(minutes * prices.minute)
  const measured = prices.base + byDistance + byTime
  // A customer who pays the minimum gets a fare without parts.
  const hasParts = price === undefined && measured >= prices.minimum
  const basic = price ?? Math.max(measured, prices.minimum)
  const surge = price === undefined ? money(basic * (details.surge - 1)) : 0
  const scheduling = booking.isScheduled ? prices.scheduling : 0
  const amount = money(basic + surge + details.extra + scheduling)
  const tax = companyIn(world).settings.taxes === 'Y' ? money((amount * TAX) / 100) : 0
  return {
    total: sumOfMoney([amount, tax, tolls]),
    amount,
    tax,
    tolls,
    surge,
    parts: {
      price_type: PRICED_BY[details.price],
      base_fare: price ?? prices.base,
      minimum_fare: prices.minimum,
      distance_fare: hasParts ? byDistance : 0,
      time_fare: hasParts ? byTime : 0,
      discount: 0,
      other_charges: scheduling
        ? [{ title: 'Booked ahead', value: scheduling, transaction_charge: 'N', schedule_charges: 'Y' }]
        : [],
    },
  }
}

export function bookDelivery(
  world: World,
  service: DeliveryService,
  driver: Driver,
  booking: Booking,
  wishes: Pick<Wishes, 'load'> & Partial<Wishes>,
): Delivery {
  const job = book(world, service, driver, booking, {
    price: 'distance and time',
    payer: 'the recipient',
    extra: 0,
    ...wishes,
    surge: surgeAt(world, booking.pickup),
    plan: plan(world, [booking.pickup, booking.dropoff]),
    estimate: 0,
    proofs: {},
  })
  job.details.estimate = fareOf(world, service, job, job.details.plan).total
  return job
}

export const pastDelivery = (service: DeliveryService, share: number, loads: Load[]): Recollection => ({
  share,
  book(world, driver, booking, pick) {
    const job = bookDelivery(world, service, driver, booking, { load: pick(loads) })
    const { details } = job
    return {
      job,
      end() {
        details.fare = fareOf(world, service, job, details.plan)
        return { ...details.plan, amount: details.fare.total }
      },
    }
  },
})

/** Each job needs the first vehicle type of its service. */
export const vehicleTypeOf = ({ service }: Job) => typesFor(service.type)[0]

/** The fields that the records of parcel and cargo have in common. */
export function deliveryRecord(job: Delivery) {
  const { id, booking, details } = job
  const { pickup, dropoff, rider } = booking
  const { first_name, last_name, dial_code, phone_number } = rider.user
  const [senderPays, recipientPays] = payers[details.payer]
  return {
    id,
    driver_id: driverIdOf(job),
    user_id: rider.user.id,
    requested_by: rider.user.id,
    vehicle_type_id: vehicleTypeOf(job)?.id,
    price_type: PRICED_BY[details.price],
    ...paymentOf(job),
    est_fare: details.estimate,
    est_time: Math.ceil(details.plan.minutes),
    location_info: {
      pickup_location_name: addressAt(pickup),
      pickup_location_latitude: String(pickup.latitude),
      pickup_location_longitude: String(pickup.longitude),
      dropoff_location_name: addressAt(dropoff),
      dropoff_location_latitude: String(dropoff.latitude),
      dropoff_location_longitude: String(dropoff.longitude),
    },
    sender_info: {
      full_name: `${first_name} ${last_name}`,
      dial_code,
      phone_number,
      collect_payment: senderPays,
    },
    recipient_info: {
      full_name: 'Noor Haddad',
      dial_code: '+1',
      phone_number: '2025550171',
      collect_payment: recipientPays,
    },
    package_details: details.load,
  }
}

/** The request for a delivery. `own` has the fields that only its service sends. */
export function deliveryRequest(word: DeliveryService['word'], job: Delivery, own: object = {}) {
  const { id, status, driver, booking, details } = job
  return {
    driver_id: driver.user.id,
    user_id: booking.rider.user.id,
    request_time_out: booking.timeOut,
    package_details: { ...details.load, title: details.load.package_type },
    [word]: {
      [`${word}_id`]: id,
      [`${word}_number`]: id,
      status,
      is_schedule: booking.isScheduled ? 'Y' : 'N',
      vehicle_type_id: vehicleTypeOf(job)?.id,
      estimated_fare: details.estimate,
      locations: {
        pickup_location: locationOf(booking.pickup),
        dropoff_location: locationOf(booking.dropoff),
      },
      ...own,
    },
  }
}

/** The fare of a finished job in the form in which its end screen reads it. */
export const fareRecord = (word: DeliveryService['word'], fare: Fare) => ({
  ...fare.parts,
  surge_fare: fare.surge,
  promocode_discount: 0,
  [`${word}_amount`]: fare.amount,
  [`${word}_final_amount`]: fare.total,
  [`${word}_tax_amount`]: fare.tax,
  [`${word}_tolls_amount`]: fare.tolls,
  [`${word}_wait_time_amount`]: 0,
  [`${word}_commision_amount`]: 0,
})

/** A row of the history. A cancelled job has no fare. */
export function historyRow(word: DeliveryService['word'], job: Delivery) {
  const { id, status, booking, details, takings } = job
  const { fare, proofs } = details
  const proofFields = Object.entries(proofs).flatMap(([phase, proof]) =>
    Object.entries(proof).map(([field, value]) => [`${phase}_${field}`, value]),
  )
  return {
    [`${word}_request_id`]: id,
    [`${word}_number`]: id,
    [`${word}_status`]: status,
    payment_mode: paymentOf(job).payment_mode,
    payment_info: paymentOf(job),
    request_time: new Date(job.due).toISOString(),
    time_info: { [`${word}_time`]: takings?.minutes ?? 0 },
    distance_info: { [`${word}_distance`]: takings?.distance ?? 0 },
    location_info: {
      pickup_location: addressAt(booking.pickup),
      dropoff_location: addressAt(booking.dropoff),
    },
    package_info: details.load,
    [`${word}_basic_info`]: Object.fromEntries(proofFields),
    [`${word}_vehicle_type`]: { vehicle_type_name: vehicleTypeOf(job)?.title },
    fare_info: {
      ...fare?.parts,
      [`final_${word}_fare`]: fare?.total ?? 0,
      [`${word}_extracharge_amount`]: fare ? details.extra : 0,
      surge_flat: fare?.surge,
      tax: fare?.tax,
      tolls_fare: fare?.tolls || undefined,
      company_commission: 0,
    },
  }
}
