import type { Feature } from '../../core/Feature.ts'
import { diagnosticRoutes } from './diagnostics.ts'
import { lookUpRoutes } from './lookUps.ts'
import { townActions, townRoutes } from './townRoutes.ts'

/** Services that are not the platform's own. */
export const outside: Feature = {
  title: 'Other services',
  routes: [...townRoutes, ...diagnosticRoutes, ...lookUpRoutes],
  actions: townActions,
}
