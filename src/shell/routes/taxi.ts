import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { TaxiParams } from '#/core/navigation/params/taxi'
import { onDemand } from '#/shell/onDemand'
import { type Routes, request } from './Route'

const urgent = { urgentFor: [TRIP_TYPE_NORMAL] }

export const taxiRoutes: Routes<TaxiParams> = {
  NewRequestScreen: {
    screen: onDemand(
      async () => (await import('#/features/taxi/NewRequestScreen/NewRequestScreen')).NewRequestScreen,
      urgent,
    ),
    ...request,
  },
  OnTrip: {
    screen: onDemand(async () => (await import('#/features/taxi/OnTrip/OnTrip')).OnTrip, urgent),
  },
  ScheduleReminder: {
    screen: onDemand(
      async () => (await import('#/features/taxi/ScheduleReminder/ScheduleReminder')).ScheduleReminder,
      urgent,
    ),
    ...request,
  },
}
