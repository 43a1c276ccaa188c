import { createHash, generateKeyPairSync, randomBytes } from 'node:crypto'
import { type Driver, driversIn } from '../../core/drivers.ts'
import { type ApiRequest, type Reply, refusal } from '../../core/http.ts'
import { ownOrigin } from '../../core/origins.ts'
import { settle, transactionsOf } from '../../core/topUps.ts'
import type { World } from '../../core/World.ts'
import { enterInWallet, type WalletEntry, walletOf } from '../../core/wallets.ts'

export const newId = (prefix: string): string => `${prefix}_${randomBytes(10).toString('hex')}`

export const digest = (algorithm: string, text: string, encoding: 'hex' | 'base64' = 'hex'): string =>
  createHash(algorithm).update(text).digest(encoding)

/**
 * The company's account at every gateway. It is new at each start. The keys have 24 characters, because Triple DES
 * needs them.
 */
export const merchant = { id: '10011072', key: newId('key'), secret: newId('sec') }

let keys: ReturnType<typeof newKeys> | undefined
const newKeys = () => generateKeyPairSync('rsa', { modulusLength: 2048 })

/** The keys with which the gateways read the cards that phones encrypt for them. */
export function cardKeys() {
  keys ??= newKeys()
  return keys
}

export type Outcome = 'paid' | 'pending' | 'refused' | 'cancel'

/** The top-ups for which a gateway has said that the result will take longer. */
const delayed = new WeakSet<WalletEntry>()

/** Called by a gateway to tell the platform how a payment went. */
export function notify(driver: Driver, entry: WalletEntry, outcome: Outcome): void {
  if (outcome === 'pending') delayed.add(entry)
  else settle(driver, entry, outcome === 'paid' ? 'done' : 'failed')
}

const isDelayed = (entry: WalletEntry) => entry.state === 'pending' && delayed.has(entry)

export const delayedIn = (world: World) =>
  driversIn(world).flatMap(driver =>
    walletOf(driver)
      .entries.filter(isDelayed)
      .map(entry => ({ driver, entry })),
  )

/**
 * The platform's answer to the question how a payment went. The service of each gateway has its own name for the number
 * field, or has none.
 */
export function verdictOn(entry: WalletEntry | undefined, numberField?: string) {
  const isPaid = entry?.state === 'done'
  return {
    ...(numberField ? { [numberField]: Number(isPaid) } : { payment_done: isPaid ? 'Y' : 'N' }),
    payment_status: isPaid ? 'C' : entry && isDelayed(entry) ? 'P' : 'F',
  }
}

export const transactionOf = (driver: Driver, id: unknown) => transactionsOf(driver).get(String(id))

/** Calls `then` for the top-up that was announced under this id, if it is still open and has this amount. */
export function withTopUp(
  driver: Driver,
  id: unknown,
  amount: unknown,
  then: (entry: WalletEntry) => Reply | Promise<Reply>,
  rate = 1,
) {
  const entry = transactionOf(driver, id)
  if (entry?.state !== 'pending') return refusal('No such top-up is open')
  return Math.abs(entry.amount * rate - Number(amount)) < 1e-6
    ? then(entry)
    : refusal('The amount is not that of the top-up')
}

/** Makes a top-up that is announced and paid in a single call. */
export function topUpAtOnce(driver: Driver, amount: unknown, outcome: Outcome): WalletEntry {
  const description = 'Online top-up'
  const entry = enterInWallet(driver, {
    reason: 'top-up',
    description,
    amount: Number(amount),
    state: 'pending',
  })
  notify(driver, entry, outcome)
  return entry
}

/** The address of the platform's page to which gateways send the driver back. */
export const returnAddress = (request: ApiRequest, gateway: string): string =>
  `${ownOrigin(request)}/api/v3/returned/${gateway}`
