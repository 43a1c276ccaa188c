import { TRIP_TYPE_FOOD_DELIVERY, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { type Service, serviceOf } from '#/config/codes/services'
import { EventBus } from '#/core/EventBus'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { isRouteOpen, NavigationService } from '#/core/navigation/NavigationService'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { areaToList } from '#/rules/foodAreas'
import { isOnTrip } from '#/rules/isOnTrip'
import { isAtJob, mayChoose, waitsForTurn } from './heldJobs'
import { dueJobs } from './listedJobs'
import { openWorkOrHome } from './workScreens'

// Opens the lists of the driver's own jobs. Those of taxi trips and food orders have their own screens. All others are
// a part of the home.

/** Whether the list with this job is open, also if another screen covers it. */
export const isListOpen = ({ type }: CurrentTrip): boolean => isRouteOpen(routesOfJob(type)?.list)

/** Opens the home with the lists of a service. If a running job fills the screen, Back leads to that again. */
export function openInHome(service_type: Service, isOwn?: boolean): void {
  const params = { service_type, isOwn }
  if (isRouteOpen('Home')) NavigationService.navigate('MainHome', params)
  else NavigationService.push('Home', { screen: 'MainHome', params })
}

/** Opens the list of the driver's own jobs of a service. One that is open already may be out of date, so it opens anew. */
export function openOwnList(type: number | undefined): void {
  const service = serviceOf(type)
  const { list, ownTab: page } = routesOfJob(service) ?? {}
  if (!service) return
  if (list === 'ScheduleMain') NavigationService.reopen(list, { page })
  else if (list) NavigationService.reopen(list, { serviceAreadID: areaToList(), page })
  else openInHome(service, true)
  EventBus.post('own_jobs', service)
}

/**
 * Opens one of the driver's own jobs. A ride, rental or parcel that follows the running job opens as before its start: he
 * may want to call its customer, or to give it back. An order opens unless he is busy with another job. In all other cases,
 * the job's list opens.
 */
export function openOwnJob(job: CurrentTrip): void {
  const { id, type } = job
  const { currentTrip } = store.getState().trip
  const { upcoming } = routesOfJob(type) ?? {}
  if (upcoming && id !== undefined && waitsForTurn(job)) NavigationService.reopen(upcoming, { trip: { id } })
  else if (isSameJob(job, currentTrip) && type !== TRIP_TYPE_FOOD_DELIVERY) {
    if (NavigationService.getScreen()?.name !== routesOfJob(currentTrip.type)?.onTrip) openWorkOrHome()
  } else if (id === undefined || type !== TRIP_TYPE_FOOD_DELIVERY || !mayChoose()) openOwnList(type)
  else NavigationService.navigate('FoodLiveTask', { trip: { id }, fromHome: true })
}

/** Shows a job that the driver has accepted for later in its list, unless he is working on another job. */
export function leadToList(type: number | undefined): void {
  if (isAtJob() || store.getState().trip.jobEnd) return
  // A courier has gone home from his order. If the list took the place of the home, Back would lead to the order again.
  const service = serviceOf(type)
  if (isOnTrip()) openOwnList(type)
  else if (service === TRIP_TYPE_NORMAL)
    NavigationService.reset('ScheduleMain', { page: routesOfJob(service)?.ownTab })
  else NavigationService.reset('Home', { screen: 'MainHome', params: { service_type: service, isOwn: true } })
}

/** Call this when the driver is at his home. If the job waits in a list with its own screen, opens that list. */
export function openListOf(work: CurrentTrip | undefined): void {
  // Jobs without an entry are not opened here: a running job has its own screen, and an unconfirmed one is in no list yet.
  const job = dueJobs().find(each => isSameJob(work, each))
  if (routesOfJob(job?.type)?.list) openOwnList(job?.type)
}
