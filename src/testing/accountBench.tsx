import { onTestFinished } from 'vitest'
import type { AccountParams } from '#/app/core/navigation/params/account'
import type { SessionRecord } from '#/app/core/store/store'
import { accountRoutes } from '#/app/shell/routes/account'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { EditionRecord } from '#/config/edition/EditionRecord'
import { startSession } from './signInBench'
import { Blank, mountInStack } from './stackBench'

// For the tests of the account: its screens in a stack above an empty home, under the real dialogs.

/** Changes the edition until the test ends. */
export function changeEdition(fields: Partial<EditionRecord>): void {
  const before = Object.keys(fields).map(name => [name, EditionConfig[name as keyof EditionRecord]])
  Object.assign(EditionConfig, fields)
  onTestFinished(() => {
    Object.assign(EditionConfig, Object.fromEntries(before))
  })
}

/** Signs driver 7 in and opens one screen. */
export async function openScreen<Name extends keyof AccountParams>(
  name: Name,
  params?: AccountParams[Name],
  session?: Partial<SessionRecord>,
): Promise<void> {
  startSession({ user: { id: 7 }, is_logged_in: true, token: 'Bearer 7', ...session })
  const screens = Object.fromEntries(
    Object.entries(accountRoutes).map(([route, { screen }]) => [route, screen]),
  )
  await mountInStack({ Home: Blank, NewRequestScreen: Blank, ...screens }, [
    { name: 'Home' },
    { name, params },
  ])
}
