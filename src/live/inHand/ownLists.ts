import { TRIP_TYPE_FOOD_DELIVERY, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { type Service, serviceOf } from '#/config/codes/services'
import { EventBus } from '#/core/EventBus'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { NavigationService, openScreens } from '#/core/navigation/NavigationService'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { endNotice } from '#/live/notifications/notices'
import { areaToList } from '#/rules/foodAreas'
import { isBusy, isOnTrip } from '#/rules/isOnTrip'
import { endedJob } from './heldJobs'
import { dueJobs } from './listedJobs'
import { openWorkOrHome } from './workScreens'

// Where the driver's own jobs stand: taxi trips and orders on screens of their own, all others in the home.

/** Whether the driver has the list of this work before him, or beneath what he has opened since. */
export const isListOpen = ({ type }: CurrentTrip): boolean =>
  openScreens().some(({ name }) => name === routesOfJob(type)?.list)

/** The home with a service's lists, above the job that fills the screen: Back leads to that. */
export function openInHome(service_type: Service, isOwn?: boolean): void {
  const params = { service_type, isOwn }
  if (openScreens().some(({ name }) => name === 'Home')) NavigationService.navigate('MainHome', params)
  else NavigationService.push('Home', { screen: 'MainHome', params })
}

/** Brings the driver to his own jobs of a service. */
export function openOwnList(type: number | undefined): void {
  const service = serviceOf(type)
  const { list, ownTab: page } = routesOfJob(service) ?? {}
  if (!service) return
  if (list === 'ScheduleMain') NavigationService.navigate(list, { page })
  else if (list) NavigationService.navigate(list, { serviceAreadID: areaToList(), page })
  else {
    openInHome(service, true)
    // He sees them all there. A list with a screen of its own ends its notices as he has it before him.
    endNotice('given', { type: service })
  }
  EventBus.post('own_jobs', service)
}

/**
 * Brings him to one of them: to the job in hand, also for the next one, which follows it without a list; to an order unless
 * he is busy with another job; else to its list.
 */
export function openOwnJob(job: CurrentTrip): void {
  const { id, type } = job
  const { currentTrip, nextTrip } = store.getState().trip
  const isInHand = isSameJob(job, currentTrip) || isSameJob(job, nextTrip)
  if (isInHand && type !== TRIP_TYPE_FOOD_DELIVERY) {
    if (NavigationService.getScreen()?.name !== routesOfJob(currentTrip.type)?.onTrip) openWorkOrHome()
  } else if (id === undefined || type !== TRIP_TYPE_FOOD_DELIVERY || isBusy() || endedJob()) openOwnList(type)
  else NavigationService.navigate('FoodLiveTask', { trip: { id }, fromHome: true })
}

/** A job for later has been accepted: unless he is still at work on another, the driver sees it in its list. */
export function leadToList(type: number | undefined): void {
  if (isOnTrip() || store.getState().trip.jobEnd) return
  const service = serviceOf(type)
  if (service === TRIP_TYPE_NORMAL)
    NavigationService.reset('ScheduleMain', { page: routesOfJob(service)?.ownTab })
  else NavigationService.reset('Home', { screen: 'MainHome', params: { service_type: service, isOwn: true } })
}

/** Leads a driver who is at home to work that waits in a list on a screen of its own. */
export function openListOf(work: CurrentTrip | undefined): void {
  // A running job has its own screen, and what the server may not have heard stands in no list yet.
  const job = dueJobs().find(each => isSameJob(work, each))
  if (routesOfJob(job?.type)?.list) openOwnList(job?.type)
}
