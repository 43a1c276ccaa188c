import { companyIn } from '../core/company.ts'
import { stateFor, type World } from '../core/World.ts'
import { drive } from '../town/directions.ts'
import type { Place } from '../town/town.ts'

const METRES = { kilometre: 1000, mile: 1609.344 }

/** How many metres the company's unit of distance has. */
const unitOf = (world: World) =>
  METRES[Number(companyIn(world).settings.csc_032) === 1 ? 'kilometre' : 'mile']

/** Rounds an amount up to the company's step if that is a whole amount, and otherwise to cents. */
export function rounded(world: World, amount: number): number {
  const step = Number(companyIn(world).settings.csc_004)
  // Removes the error of binary fractions. It would lift an amount that needs no rounding to the next step.
  const exact = Number(amount.toFixed(6))
  return Number.isInteger(step) && step > 0 ? Math.ceil(exact / step) * step : Number(exact.toFixed(2))
}

/**
 * The road between two places. Roads are kept, because the made-up history drives between the same few places again and
 * again.
 */
export const roadFrom = stateFor((from: Place) => stateFor((to: Place) => drive(from, to)))

/** The way through these stops along the streets, in the company's unit and in minutes. */
export function plan(world: World, stops: Place[]): { distance: number; minutes: number } {
  const [from, ...others] = stops
  const to = others.at(-1)
  if (!from || !to) return { distance: 0, minutes: 0 }
  const { distance, duration } = others.length > 1 ? drive(from, to, others.slice(0, -1)) : roadFrom(from)(to)
  return { distance: distance / unitOf(world), minutes: duration / 60 }
}
