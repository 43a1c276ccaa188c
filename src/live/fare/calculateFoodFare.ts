import type { Numeric } from '#/config/codes/TripPricing'
import { Strings } from '#/strings/Strings'
import { partOf, sumOf, toNumber } from './fareParts'

export type FoodCharges = {
  tax_detail?: readonly { tax_title: string; tax_type: Numeric; tax_value: Numeric }[]
  other_charges_detail?: readonly { charge_title: string; charge_type: Numeric; charge_value: Numeric }[]
  discount_detail?: { discount_value_type: Numeric; discount_value: Numeric; max_discount?: Numeric }
}

type Line = { title: string; value: number }

export type FoodBill = {
  billDetails: (Line & { id: 1 | 2 | 3 | 4; extraDetails?: Line[] })[]
  total: number
}

/** The discount, or nothing if there is none. */
function discountOf(items: number, detail: FoodCharges['discount_detail']): number | undefined {
  if (!detail || !toNumber(detail.discount_value)) return undefined
  const discount = partOf(items, detail.discount_value_type, detail.discount_value)
  return Math.min(discount, Number(detail.max_discount ?? discount))
}

export function calculateFoodFare(
  { tax_detail, other_charges_detail, discount_detail }: FoodCharges,
  { cartTotal }: { cartTotal: Numeric },
): FoodBill {
  const items = toNumber(cartTotal)
  const taxes = tax_detail?.map(({ tax_title, tax_type, tax_value }) => ({
    title: tax_title,
    value: partOf(items, tax_type, tax_value),
  }))
  const charges = other_charges_detail?.map(({ charge_title, charge_type, charge_value }) => ({
    title: charge_title,
    value: partOf(items, charge_type, charge_value),
  }))
  const discount = discountOf(items, discount_detail)

  const billDetails: FoodBill['billDetails'] = [{ id: 1, title: Strings.Itemtotal, value: items }]
  if (taxes) billDetails.push({ id: 2, title: 'Taxesandcharges', value: sumOf(taxes), extraDetails: taxes })
  if (charges) billDetails.push({ id: 3, title: Strings.Other, value: sumOf(charges), extraDetails: charges })
  if (discount !== undefined) billDetails.push({ id: 4, title: 'Discount', value: discount })
  return { billDetails, total: items + sumOf(taxes) + sumOf(charges) - (discount ?? 0) }
}
