import { type Driver, perDriver } from './drivers.ts'
import { balanceOf, type WalletEntry } from './wallets.ts'

/** The top-ups and withdrawals that the application has announced, by the application's transaction ids. */
export const transactionsOf = perDriver(() => new Map<string, WalletEntry>())

/**
 * Ends a pending entry. If it has already ended, nothing happens. A driver whose wallet has money again can work again.
 */
export function settle(driver: Driver, entry: WalletEntry, state: WalletEntry['state']): void {
  if (entry.state !== 'pending') return
  entry.state = state
  if (state === 'done' && entry.amount > 0 && balanceOf(driver) > 0) driver.work.isLimitCrossed = false
}
