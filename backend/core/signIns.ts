import type { Driver } from './drivers.ts'
import { perWorld } from './World.ts'

export type Proof = { by: 'password' | 'code'; time: number }

export const signInsIn = perWorld(() => ({
  /** The last code that was sent to each phone. */
  codes: new Map<string, { code: string; time: number }>(),
  /** How a driver has last shown who he is. It opens one door only. */
  proofs: new Map<Driver, Proof>(),
  /** Who is signed in, by the whole text of the header. */
  tokens: new Map<string, Driver>(),
}))

export const phoneOf = ({ dial_code, phone_number }: Record<string, unknown>): string =>
  `${dial_code} ${phone_number}`
