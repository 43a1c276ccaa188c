/*
 * Supplies the wallet rows, all with `PlainScreen`.
 */
import type { WalletParams } from '#/app/core/navigation/params/wallet'
import { PlainScreen } from '#/app/shell/PlainScreen'
import { type Routes, slide } from './Route'

/**
 * Only WalletList slides in; the others set no look.
 */
export const walletRoutes: Routes<WalletParams> = {
  WalletList: { screen: PlainScreen, ...slide },
  TopUpWallet: { screen: PlainScreen },
  AddCard: { screen: PlainScreen },
  AddMoneyWallet: { screen: PlainScreen },
}
