import { TRIP_TYPE_FOOD_DELIVERY, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import { unsettledJob, workInHand } from './heldJobs'

const MY_JOBS = 1

/** Leads a driver who comes home to the work that waits in a list. Most services have theirs in the home itself. */
export function openListInHand(): void {
  const [work] = workInHand()
  // What the server may not have heard stands in no list yet.
  if (!work || isSameJob(unsettledJob(), work)) return
  if (work.type === TRIP_TYPE_NORMAL) NavigationService.navigate('ScheduleMain', { page: MY_JOBS })
  if (work.type === TRIP_TYPE_FOOD_DELIVERY)
    NavigationService.navigate('FoodOrderTabs', { serviceAreadID: store.getState().session.serviceAreadID })
}
