/*
 * Bundles signing in as one feature: its panel and its desk action work on the same codes and
 * tokens that the sign-in routes store.
 */
import type { DeskAction } from '../../core/DeskAction.ts'
import type { Feature, Panel } from '../../core/Feature.ts'
import { isFresh, signInsIn } from '../../core/signIns.ts'
import { signInRoutes } from './signIn.ts'

const codePanel: Panel = {
  title: 'Codes sent',
  columns: ['To', 'Code'],
  // A code that was used is gone from here, because verify_otp deletes it.
  rows: world =>
    [...signInsIn(world).codes]
      .filter(([, sent]) => isFresh(sent))
      .map(([phone, { code }]) => [phone, code])
      .reverse(),
  isUrgent: true,
}

const endSessions: DeskAction = {
  name: 'end-sessions',
  label: 'End all sessions',
  fields: () => ({}),
  // Proofs and codes stay, so a sign-in that is under way can still be completed.
  run: world => signInsIn(world).tokens.clear(),
}

export const auth: Feature = {
  title: 'Signing in',
  routes: signInRoutes,
  actions: [endSessions],
  panels: [codePanel],
}
