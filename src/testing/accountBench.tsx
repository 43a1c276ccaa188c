import type { RouteParams } from '#/core/navigation/RouteParams'
import type { SessionRecord } from '#/core/store/store'
import { accountRoutes } from '#/shell/routes/account'
import { paymentsRoutes } from '#/shell/routes/payments'
import { walletRoutes } from '#/shell/routes/wallet'
import { startSession } from './signInBench'
import { Blank, mountInStack } from './stackBench'

// For the tests of the account and the wallet: their screens in a stack above an empty home, under the real dialogs.

const routes = { ...accountRoutes, ...walletRoutes, ...paymentsRoutes }

/** Signs driver 7 in and opens one screen. */
export async function openScreen<Name extends keyof typeof routes>(
  name: Name,
  params?: RouteParams[Name],
  session?: Partial<SessionRecord>,
): Promise<void> {
  startSession({ user: { id: 7 }, is_logged_in: true, token: 'Bearer 7', ...session })
  const screens = Object.fromEntries(Object.entries(routes).map(([route, { screen }]) => [route, screen]))
  await mountInStack({ Home: Blank, NewRequestScreen: Blank, FoodNewRequest: Blank, ...screens }, [
    { name: 'Home' },
    { name, params },
  ])
}
