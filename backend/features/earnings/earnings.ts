import type { Feature } from '../../core/Feature.ts'
import { incentiveRoutes } from './incentives.ts'

export const earnings: Feature = { title: 'Earnings', routes: incentiveRoutes }
