import { TRIP_TYPE_FOOD_DELIVERY, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { NavigationService, openScreens } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { dueJobs } from './listedJobs'

const MY_JOBS = 1

/** The lists that are screens of their own. */
const LISTS: Record<number, RouteName | undefined> = {
  [TRIP_TYPE_NORMAL]: 'ScheduleMain',
  [TRIP_TYPE_FOOD_DELIVERY]: 'FoodOrderTabs',
}

/** Whether the driver has the list of this work before him, or beneath what he has opened since. */
export const isListOpen = ({ type = 0 }: CurrentTrip): boolean =>
  openScreens().some(({ name }) => name === LISTS[type])

/** Leads a driver who is at home to work that waits in a list. Most services have theirs in the home itself. */
export function openListOf(work: CurrentTrip | undefined): void {
  // A running job has its own screen, and what the server may not have heard stands in no list yet.
  const job = dueJobs().find(each => isSameJob(work, each))
  if (job?.type === TRIP_TYPE_NORMAL) NavigationService.navigate('ScheduleMain', { page: MY_JOBS })
  if (job?.type === TRIP_TYPE_FOOD_DELIVERY)
    NavigationService.navigate('FoodOrderTabs', { serviceAreadID: store.getState().session.serviceAreadID })
}
