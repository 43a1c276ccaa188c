import type { DeskAction } from './DeskAction.ts'
import type { Driver } from './drivers.ts'
import { driversIn, driverWithId, perDriver } from './drivers.ts'
import type { Panel } from './Feature.ts'

/** The reasons for a wallet entry, with the platform's codes. */
const REASONS = {
  'top-up': 1,
  withdrawal: 2,
  job: 3,
  subscription: 4,
  incentive: 5,
  reward: 6,
  payout: 7,
  transfer: 21,
}

export type WalletEntry = {
  id: number
  /** Milliseconds since the epoch. */
  time: number
  reason: keyof typeof REASONS
  description: string
  /** Negative if money leaves the wallet. */
  amount: number
  /**
   * Only entries that are done count for the balance. The code that has made a pending entry ends it later by changing
   * this.
   */
  state: 'done' | 'pending' | 'failed'
}

/** A driver's wallet. The oldest entry comes first. */
export const walletOf = perDriver(({ user }) => ({ id: 7000 + user.id, entries: [] as WalletEntry[] }))

/** Adds amounts in cents, because binary fractions would make the sum inexact. */
export const sumOfMoney = (amounts: number[]): number =>
  amounts.reduce((cents, amount) => cents + Math.round(amount * 100), 0) / 100

export const balanceOf = (driver: Driver): number =>
  sumOfMoney(walletOf(driver).entries.map(({ state, amount }) => (state === 'done' ? amount : 0)))

type NewEntry = Pick<WalletEntry, 'reason' | 'description' | 'amount'> & Partial<WalletEntry>

export function enterInWallet(driver: Driver, fields: NewEntry): WalletEntry {
  const { id, entries } = walletOf(driver)
  const entry: WalletEntry = {
    id: id * 10_000 + entries.length + 1,
    time: Date.now(),
    state: 'done',
    ...fields,
  }
  entries.push(entry)
  return entry
}

export const walletActions: DeskAction[] = [
  {
    name: 'wallet',
    label: "Put money into a driver's wallet, or take some out",
    fields: () => ({ driver: '1', amount: 50, reason: 'top-up' }),
    choices: { reason: Object.keys(REASONS) },
    run(world, { driver: id, amount, reason }) {
      if (!Number(amount)) throw new Error(`"${amount}" is no amount`)
      const driver = driverWithId(world, id)
      enterInWallet(driver, {
        reason: reason as WalletEntry['reason'],
        description: 'Booked by the company',
        amount: Number(amount),
      })
      return balanceOf(driver)
    },
  },
]

export const walletPanel: Panel = {
  title: 'Wallets',
  columns: ['Driver', 'Balance', 'Last entry'],
  rows: world =>
    driversIn(world).flatMap(driver => {
      const last = walletOf(driver).entries.at(-1)
      if (!last) return []
      return [
        [driver.user.first_name, balanceOf(driver), `${last.description}: ${last.amount}, ${last.state}`],
      ]
    }),
}
