/*
 * Supplies the taxi rows for a request, its reminder and the running trip, all loaded ahead as
 * urgent.
 */
import type { TaxiParams } from '#/app/core/navigation/params/taxi'
import { onDemand } from '#/app/shell/onDemand'
import { noGesture, type Routes, request } from './Route'

/**
 * ScheduleReminder names no animation itself but gets 'none' from `request`. OnTrip leaves both
 * gesture and animation unset.
 */
export const taxiRoutes: Routes<TaxiParams> = {
  NewRequestScreen: {
    screen: onDemand(
      async () => (await import('#/features/taxi/NewRequestScreen/NewRequestScreen')).NewRequestScreen,
      { isUrgent: true },
    ),
    animation: 'none',
    ...noGesture,
    ...request,
  },
  OnTrip: {
    screen: onDemand(async () => (await import('#/features/taxi/OnTrip/OnTrip')).OnTrip, { isUrgent: true }),
  },
  ScheduleReminder: {
    screen: onDemand(
      async () => (await import('#/features/taxi/ScheduleReminder/ScheduleReminder')).ScheduleReminder,
      { isUrgent: true },
    ),
    ...noGesture,
    ...request,
  },
}
