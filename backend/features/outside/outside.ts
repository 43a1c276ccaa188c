import type { Feature } from '../../core/Feature.ts'
import { diagnosticRoutes } from './diagnostics.ts'
import { lookUpRoutes } from './lookUps.ts'
import { townActions, townRoutes } from './townRoutes.ts'

/** Stands for services that do not belong to the platform. */
export const outside: Feature = {
  title: 'Other services',
  routes: [...townRoutes, ...diagnosticRoutes, ...lookUpRoutes],
  actions: townActions,
}
