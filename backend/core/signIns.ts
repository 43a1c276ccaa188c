import type { Driver } from './drivers.ts'
import { perWorld } from './World.ts'

export type Proof = { by: 'password' | 'code' | 'registration'; time: number }

/** Milliseconds for which a code can be used, and for which a proof counts. */
const FRESH = 10 * 60_000

export const isFresh = (event: { time: number } | undefined) => !!event && Date.now() - event.time < FRESH

export const signInsIn = perWorld(() => ({
  /** The last code that was sent to each phone. */
  codes: new Map<string, { code: string; time: number }>(),
  /** The phones without an account whose code has been accepted. */
  provenPhones: new Map<string, { time: number }>(),
  /** How each driver has last proved who he is. A proof counts for a single call. Only a code allows a new password. */
  proofs: new Map<Driver, Proof>(),
  /** The signed-in drivers, by the whole text of the header "authorization". */
  tokens: new Map<string, Driver>(),
}))

export const phoneOf = ({ dial_code, phone_number }: Record<string, unknown>): string =>
  `${dial_code} ${phone_number}`
