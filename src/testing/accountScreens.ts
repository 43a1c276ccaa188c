import type { RouteParams } from '#/core/navigation/RouteParams'
import type { SessionRecord } from '#/core/store/store'
import { accountRoutes } from '#/shell/routes/account'
import { paymentsRoutes } from '#/shell/routes/payments'
import { walletRoutes } from '#/shell/routes/wallet'
import { mountStack } from './mount'
import { startSession } from './session'

const routes = { ...accountRoutes, ...walletRoutes, ...paymentsRoutes }

/** For tests: signs driver 7 in and opens a screen of the account or the wallet. Its buttons lead to the other ones. */
export async function openScreen<Name extends keyof typeof routes>(
  name: Name,
  params?: RouteParams[Name],
  session?: Partial<SessionRecord>,
): Promise<void> {
  startSession({ user: { id: 7 }, is_logged_in: true, token: 'Bearer 7', ...session })
  const screens = Object.fromEntries(Object.entries(routes).map(([route, { screen }]) => [route, screen]))
  await mountStack(screens, [{ name: 'Home' }, { name, params }])
}
