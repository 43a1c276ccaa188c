/*
 * Gathers the routes of working hours, queues, saved places and destinations into one feature,
 * with the desk actions of work.
 */
import type { Feature } from '../../core/Feature.ts'
import { destinationRoutes } from './destinations.ts'
import { queueRoutes } from './queues.ts'
import { savedPlaceRoutes } from './savedPlaces.ts'
import { workActions, workRoutes } from './work.ts'

export const home: Feature = {
  title: 'At work',
  routes: [...workRoutes, ...queueRoutes, ...savedPlaceRoutes, ...destinationRoutes],
  actions: workActions,
}
