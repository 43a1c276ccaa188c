import { companyIn } from '../core/company.ts'
import { success } from '../core/http.ts'
import type { World } from '../core/World.ts'
import { rounded } from './measures.ts'

// Shared by the fares of taxi and rental.

/** The data of a ride on which its fare depends, for taxi and rental alike. */
export type PricedRide = {
  vehicle_type_id: number
  price_type: number
  payment_mode: number
  no_of_passenger: number
  trip_luggage: number
  surge: number
}

/** The way that was driven, with what belongs to its price. */
export type Drive = {
  /** In the company's unit. */
  distance: number
  minutes: number
  tolls?: number
  /** The amount that the driver has read off his meter. */
  price?: number
}

export const sumOf = (entries: { value: number }[]) => entries.reduce((sum, { value }) => sum + value, 0)

/** How many passengers and how much luggage the price includes, and how much a car can take. */
export const seats = { capacity: 4, max_capacity: 6, vehicle_luggage_capacity: 2, max_luggage_capacity: 5 }

export const extraPrices = { extra_charge_per_passenger: 1, extra_charge_per_luggage: 0.5 }

/** The charges for passengers and luggage that the price does not include. */
export const extrasOf = ({
  no_of_passenger,
  trip_luggage,
}: Pick<PricedRide, 'no_of_passenger' | 'trip_luggage'>) =>
  [
    {
      title: 'Extra passengers',
      value: extraPrices.extra_charge_per_passenger * (no_of_passenger - seats.capacity),
    },
    {
      title: 'Extra luggage',
      value: extraPrices.extra_charge_per_luggage * (trip_luggage - seats.vehicle_luggage_capacity),
    },
  ].filter(({ value }) => value > 0)

/** Type 1 is a percentage of the fare, type 2 a fixed amount. */
const taxes = [
  { title: 'City tax', type: 1, value: 5 },
  { title: 'Road levy', type: 2, value: 0.5 },
]

export const taxesOf = (world: World) => (companyIn(world).settings.taxes === 'Y' ? taxes : [])

export const taxesOn = (world: World, amount: number) =>
  taxesOf(world).map(({ title, type, value }) => ({
    title,
    value: rounded(world, type === 1 ? (amount * value) / 100 : value),
  }))

export const ONLINE = 2

/** The charge for the way of payment, if the company has one. */
export const feesOf = (world: World, payment_mode: number) =>
  companyIn(world).settings.cm_018 === 'Y' && payment_mode === ONLINE
    ? [{ title: 'Card fee', value: 0.75, transaction_charge: 'Y' }]
    : []

/** Lists each tax of a finished ride. */
export const listTaxes = ({
  details: { fare },
}: {
  details: { fare?: { taxes: ReturnType<typeof taxesOn> } }
}) => success({ tax: (fare?.taxes ?? []).map(({ title, value }) => ({ title, tax_amount: value })) })
