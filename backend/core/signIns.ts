import type { Driver } from './drivers.ts'
import { perWorld } from './World.ts'

export type Proof = { by: 'password' | 'code' | 'registration'; time: number }

/** How long a code can be used, and how long a proof counts. */
const FRESH = 10 * 60_000

export const isFresh = (event: { time: number } | undefined) => !!event && Date.now() - event.time < FRESH

export const signInsIn = perWorld(() => ({
  /** The last code that was sent to each phone. */
  codes: new Map<string, { code: string; time: number }>(),
  /** The phones without an account whose code has been accepted. */
  provenPhones: new Map<string, { time: number }>(),
  /** How a driver has last shown who he is. What proves him for one call does not for the others. */
  proofs: new Map<Driver, Proof>(),
  /** Who is signed in, by the whole text of the header. */
  tokens: new Map<string, Driver>(),
}))

export const phoneOf = ({ dial_code, phone_number }: Record<string, unknown>): string =>
  `${dial_code} ${phone_number}`
