/*
 * Maps wallet screen names to routes whose modules are imported inside functions, so reading this
 * table loads none of the screens. WalletList alone passes inMenu to onDemand and takes the slide
 * options; the other three have just a screen.
 */
import type { WalletParams } from '#/core/navigation/params/wallet'
import { onDemand } from '#/shell/onDemand'
import { inMenu, type Routes, slide } from './Route'

export const walletRoutes: Routes<WalletParams> = {
  WalletList: {
    screen: onDemand(
      async () => (await import('#/features/wallet/WalletList/WalletList')).WalletList,
      inMenu,
    ),
    ...slide,
  },
  TopUpWallet: {
    screen: onDemand(async () => (await import('#/features/wallet/TopUpWallet/TopUpWallet')).TopUpWallet),
  },
  AddCard: {
    screen: onDemand(async () => (await import('#/features/wallet/AddCard/AddCard')).AddCard),
  },
  AddMoneyWallet: {
    screen: onDemand(async () => (await import('#/features/wallet/AddMoneyWallet')).AddMoneyWallet),
  },
}
