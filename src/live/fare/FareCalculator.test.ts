import { beforeEach, expect, test } from 'vitest'
import type { FareResult, TaxEntry, TripPricing } from '#/config/codes/TripPricing'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import type { JobRecord } from '#/core/records/job'
import { setSessionField, store } from '#/core/store/store'
import { computeOnTripPricing } from './computeOnTripPricing'
import { FareCalculator } from './FareCalculator'

function setStep(round_off: number): void {
  const config = getDefautDriverConfig()
  const trip_config = { ...config.trip_config, round_off }
  store.dispatch(setSessionField('company_config', { ...config, trip_config }))
}

beforeEach(() => setStep(0))

/** The base fare is 3 and includes 2 km. Each further km costs 1.5, and each minute 0.2. The minimum fare is 8. */
const pricing = {
  base_fare: 3,
  minimum_fare: 8,
  base_km: 2,
  charge_per_kilometer: 1.5,
  ride_time_charge: 0.2,
  extra_charge_per_passenger: 2,
  extra_charge_per_luggage: 1.5,
}
const ranges = [
  { min: 1, max: 5, value: 10 },
  { min: 6, max: 10, value: 8 },
  { min: 11, max: 0, value: 6 },
]
const chart = { ...pricing, pricing_schema: 2, meter_calculation_type: 1, meter_range: ranges }
const fixed = { ...pricing, calculation_method: '2' }
const final_fare = {
  amount: '20',
  booking_fee: 1.5,
  tax_amount: '2',
  discount: 4,
  trip_distance: 11,
  other_charges: [
    { value: 1.5, transaction_charge: 'Y' },
    { value: '2', transaction_charge: 'Y' },
    { value: 7, transaction_charge: 'N' },
  ],
}
const room = { capacity: 3, max_capacity: 6, vehicle_luggage_capacity: 2, max_luggage_capacity: 4 }
const zone = {
  base_fare: 4,
  minimum_fare: 10,
  base_km: 2,
  charge_per_kilometer: 1.2,
  ride_time_charge: 0.1,
  meter_range: ranges,
}
const inZone = (change: TripPricing['zone_price_model']): TripPricing => ({
  pricing,
  zone_price_applied: 'Y',
  zone_price_model: { ...zone, ...change },
})
const taxes = [
  { title: 'VAT', type: 1, value: '10' },
  { title: 'City', type: 2, value: 1.3 },
]

type Example = {
  name: string
  /** The calculation, done by hand. */
  worked: string
  trip?: TripPricing
  /** 12 if not given. */
  distance?: number
  /** 20 if not given. */
  minutes?: number
  step?: number
  taxes?: TaxEntry[]
  job?: JobRecord
  fare: Partial<FareResult>
}

test.each<Example>([
  {
    name: 'distance and time',
    worked: '3 + (12 - 2) × 1.5 + 20 × 0.2',
    fare: { amount: 22, base_fare: 3, distance_fare: 15, time_fare: 4, min_fare: 8, trip_fare: 22 },
  },
  {
    name: 'numbers that the server sends as text',
    worked: '3 + (12 - 2) × 1.5 + 20 × 0.2',
    trip: {
      pricing: {
        base_fare: '3',
        minimum_fare: '8',
        base_km: '2',
        charge_per_kilometer: '1.5',
        ride_time_charge: '0.2',
      },
      surge_price: { multiplier: '1', flat_price: '0' },
    },
    fare: { amount: 22 },
  },
  {
    name: 'no more distance than the base fare includes',
    worked: '3 + 0 + 40 × 0.2',
    distance: 1.9,
    minutes: 40,
    fare: { amount: 11, distance_fare: 0, time_fare: 8 },
  },
  {
    name: 'less than the minimum fare',
    worked: '3 + 1 × 1.5 + 5 × 0.2 = 5.5, raised to 8',
    distance: 3,
    minutes: 5,
    fare: { amount: 8, distance_fare: 0, time_fare: 0, trip_fare: 8 },
  },
  {
    name: 'rounding of each part',
    worked: '3 → 5, 12.3 × 1.5 = 18.45 → 20, 4 → 5',
    step: 5,
    distance: 14.3,
    fare: { amount: 30, base_fare: 5, distance_fare: 20, time_fare: 5, min_fare: 10 },
  },
  {
    name: 'surge',
    worked: '22 × 1.5 + 20',
    trip: { pricing, surge_price: { multiplier: '1.5', flat_price: '20' } },
    fare: { amount: 53, surge_fare: 11, trip_fare: 53 },
  },
  {
    name: 'surge on the minimum fare, rounded up except for the flat price',
    worked: '(5 + 5 = 10) + (10 × 0.3 = 3 → 5) + 1',
    trip: { pricing, surge_price: { multiplier: 1.3, flat_price: 1 } },
    step: 5,
    distance: 1,
    minutes: 5,
    fare: { amount: 16, surge_fare: 5, trip_fare: 16 },
  },
  {
    name: 'a surge multiplier below 1',
    worked: '22',
    trip: { pricing, surge_price: { multiplier: 0.8, flat_price: 0 } },
    fare: { amount: 22, surge_fare: 0 },
  },
  {
    name: 'taxes',
    worked: '22 + 22 × 10 % + 1.3',
    taxes,
    fare: {
      amount: 25.5,
      tax_amount: 3.5,
      trip_fare: 22,
      taxDetailsList: [
        { title: 'VAT', type: 1, value: 2.2 },
        { title: 'City', type: 2, value: 1.3 },
      ],
    },
  },
  {
    name: 'taxes, whose sum is rounded',
    worked: '22 + (2.2 + 1.3 = 3.5 → 4)',
    taxes,
    step: 1,
    fare: { amount: 26, tax_amount: 4 },
  },
  {
    name: 'more passengers and luggage than the price includes',
    worked: '22 + (5 - 3) × 2 + (3 - 2) × 1.5',
    trip: { pricing, ...room },
    job: { no_of_passenger: '5', trip_luggage: 3 },
    fare: {
      amount: 27.5,
      extra_passenger_fare: 4,
      extra_luggage_fare: 1.5,
      other_extra_charges_amount: 5.5,
      trip_fare: 22,
    },
  },
  {
    name: 'no more passengers than the price includes, and a car without room for more luggage',
    worked: '22',
    trip: { pricing, ...room, max_luggage_capacity: 2 },
    job: { no_of_passenger: 3, trip_luggage: 3 },
    fare: { amount: 22, other_extra_charges_amount: 0 },
  },
  {
    name: 'online payment, whose charges are shown but not added',
    worked: '22; 1.5 + 2',
    trip: { pricing, final_fare },
    job: { payment_mode: '2' },
    fare: { amount: 22, transaction_charges_amount: 3.5, other_charges: final_fare.other_charges },
  },
  {
    name: 'a price fixed at booking',
    worked: '20 + 1.5 + 2',
    trip: { pricing: fixed, final_fare, ...room, surge_price: { multiplier: 2 } },
    taxes,
    job: { payment_mode: 2, no_of_passenger: 4 },
    fare: {
      ...final_fare,
      amount: 23.5,
      min_fare: 8,
      base_fare: 3,
      transaction_charges_amount: 3.5,
      extra_passenger_fare: 2,
    },
  },
  {
    name: 'a zone with a single price',
    worked: '10 × 1.5',
    trip: { ...inZone({ calculation_method: 1 }), surge_price: { multiplier: 1.5 } },
    fare: { amount: 15, base_fare: 0, min_fare: 10, distance_fare: 0, time_fare: 0 },
  },
  {
    name: 'a zone by distance and time',
    worked: '4 + (12 - 2) × 1.2 + 20 × 0.1',
    trip: inZone({ calculation_method: '2' }),
    fare: { amount: 18, base_fare: 0, min_fare: 10, distance_fare: 12, time_fare: 2, trip_fare: 18 },
  },
  {
    name: 'a zone without surge, but with taxes',
    worked: '18 + 1.8 + 1.3',
    trip: {
      ...inZone({ calculation_method: 2, apply_surge_price: 'N' }),
      surge_price: { multiplier: 3, flat_price: 5 },
    },
    taxes,
    fare: { amount: 21.1, surge_fare: 0, trip_fare: 0 },
  },
  {
    name: 'a zone by ranges of distance',
    worked: '4 + (5 × 10 + 5 × 8 + 2 × 6 = 102) + 2',
    trip: inZone({ calculation_method: 3, calculation_type: 1 }),
    fare: { amount: 108, distance_fare: 102, time_fare: 2 },
  },
  {
    name: 'a price chart by ranges of distance, which is not rounded and includes no distance',
    worked: '3 + (5 × 10 + 5 × 8 + 2 × 6 = 102) + 4',
    trip: { pricing: chart },
    step: 5,
    fare: { amount: 109, distance_fare: 102, time_fare: 4, base_fare: 3, min_fare: 8 },
  },
  {
    name: 'a price chart whose last range ends before the distance does',
    worked: '3 + (5 × 10 + 5 × 8) + 4',
    trip: { pricing: { ...chart, meter_range: ranges.slice(0, 2) } },
    fare: { amount: 97 },
  },
  {
    name: 'a price chart with one price for any distance',
    worked: '10',
    trip: { pricing: { ...chart, meter_calculation_type: 2 }, final_fare },
    taxes,
    fare: { ...final_fare, amount: 10 },
  },
  {
    name: 'a price chart without ranges',
    worked: '8',
    trip: { pricing: { ...chart, meter_calculation_type: '2', meter_range: [] } },
    fare: { amount: 8 },
  },
  {
    name: 'a price chart in a zone with one price for any distance',
    worked: '10 → 15, without taxes, surge and extras',
    trip: {
      ...inZone({ calculation_method: 3, calculation_type: 2 }),
      ...room,
      pricing: chart,
      surge_price: { multiplier: 2 },
    },
    step: 15,
    taxes,
    job: { no_of_passenger: 4 },
    fare: { amount: 15, min_fare: 10, extra_passenger_fare: 15 },
  },
  {
    name: 'a price chart, but a price that was fixed at booking',
    worked: '20 + 1.5 + 2',
    trip: { pricing: { ...chart, calculation_method: 2 }, final_fare },
    taxes,
    fare: { amount: 23.5, min_fare: 8, base_fare: 3, tax_amount: '2' },
  },
])('$name: $worked', example => {
  const { trip = { pricing }, distance = 12, minutes = 20, step = 0, job = {}, fare } = example
  setStep(step)
  const given = structuredClone(trip)
  const found = computeOnTripPricing(trip, example.taxes, distance, minutes, job)
  expect(found).toMatchObject({ ...fare, amount: expect.closeTo(fare.amount ?? 0, 9) })
  expect(trip).toEqual(given)
})

/** A unit costs 10 and includes 10 km and an hour. Each further km costs 2, and each further minute 0.5. */
const rental: TripPricing = {
  pricing: {
    package_fare: '10',
    extra_charge_per_km: 2,
    extra_charge_per_min: 0.5,
    other_charges: final_fare.other_charges,
  },
}
const unit = { rental_package_km: 10, rental_package_hour: '1', number_of_hours: 3, number_of_days: '2' }

test.each([
  { kind: 'hours', type: 2, worked: '3 × 10 + 10 × 2 + 30 × 0.5', amount: 65, extra: [10, 30] },
  { kind: 'days', type: 3, worked: '2 × 10 + 20 × 2 + 90 × 0.5', amount: 105, extra: [20, 90] },
  { kind: 'its own kind', type: 1, worked: '10 + 30 × 2 + 150 × 0.5', amount: 145, extra: [0, 0] },
])('a rental of $kind, 40 km in 3.5 hours: $worked', ({ type, amount, extra }) => {
  const rentalPackage = { ...unit, rental_package_type: type }
  const rent = (multiplier?: number, flatPrice?: number, paymentMode = 1, list?: TaxEntry[]) =>
    FareCalculator.calculateRentalFare(
      rental,
      list,
      40,
      3.5,
      multiplier,
      flatPrice,
      paymentMode,
      rentalPackage,
      2,
      0,
    )
  const fare = rent()
  expect(fare.amount).toBe(amount)
  expect([fare.extraPackageKm, fare.extraPackageHours]).toEqual(extra)
  // The surge is added first, then the taxes, then the charges of the online payment.
  expect(rent(2, 5, 2, taxes).amount).toBeCloseTo((amount * 2 + 5) * 1.1 + 1.3 + 3.5, 9)
})

test('a rental that does not exceed its package costs the price of the package', () => {
  const rentalPackage = { ...unit, rental_package_type: 2 }
  const fare = FareCalculator.calculateRentalFare(rental, [], 30, 3, 1, 0, 1, rentalPackage, 2, 0)
  expect(fare).toMatchObject({ amount: 30, extraKmPrice: 0, extraHourPrice: 0 })
})

test('a bill of food: 200 + 10 % + 5 - (20 % = 40, at most 30)', () => {
  const bill = FareCalculator.calculateFoodFare(
    {
      tax_detail: [{ tax_title: 'VAT', tax_type: 1, tax_value: '10' }],
      other_charges_detail: [{ charge_title: 'Packing', charge_type: 2, charge_value: '5' }],
      discount_detail: { discount_value_type: 1, discount_value: 20, max_discount: 30 },
    },
    { cartTotal: '200' },
  )
  expect(bill).toEqual({
    billDetails: [
      { id: 1, title: 'Items total', value: 200 },
      { id: 2, title: 'Taxesandcharges', value: 20, extraDetails: [{ title: 'VAT', value: 20 }] },
      { id: 3, title: 'Other', value: 5, extraDetails: [{ title: 'Packing', value: 5 }] },
      { id: 4, title: 'Discount', value: 30 },
    ],
    total: 195,
  })
  expect(FareCalculator.calculateFoodFare({}, { cartTotal: 12 })).toMatchObject({
    billDetails: [{ id: 1 }],
    total: 12,
  })
})
