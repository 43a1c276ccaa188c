import type { Id } from '#/base/ids'
import { SERVICES, type Service } from '#/config/codes/services'
import { isJobScreen, isRequestPopup, routesOfJob } from '#/core/navigation/jobRoutes'
import {
  followScreens,
  isOpenFor,
  NavigationService,
  navigationRef,
  openScreens,
} from '#/core/navigation/NavigationService'
import type { FoodOrder } from '#/core/records/food'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { isBusy } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'
import { endedJob, isBehindAnother, isFromList, jobInFront } from './heldJobs'
import { tellOfOwn } from './missedNews'

/** Opens the on-trip screen for a job of this type and closes all other screens. */
export function openJob(type: Id | undefined, trip?: { id: Id }): void {
  const route = routesOfJob(type)?.onTrip
  if (!route) openHome()
  else if (trip) NavigationService.reset(route, { trip })
  else NavigationService.reset(route)
}

/** Opens the end screen that the driver has not left yet. Returns false if there is none. */
export function openKeptEnd(): boolean {
  const { type, trip } = store.getState().trip.jobEnd ?? {}
  const route = routesOfJob(type)?.end
  if (route) NavigationService.reset(route, { trip, item: trip as FoodOrder })
  return !!route
}

/** Opens the driver's home, with the lists of `service_type` if that is given. */
export const openHome = (service_type?: Service): void =>
  NavigationService.reset('Home', { screen: 'MainHome', params: service_type && { service_type } })

/**
 * Opens what the driver has to do next: the end screen that he has not left yet, else the job in front. Returns false if
 * he has no work, or if all of it waits in his lists.
 */
export function openWork(): boolean {
  if (openKeptEnd()) return true
  const { id, type } = jobInFront() ?? {}
  if (id === undefined) return false
  openJob(type, { id })
  return true
}

/** The same. If there is nothing to open, opens his home with the lists of `service_type`. */
export function openWorkOrHome(service_type?: Service): void {
  if (!openWork()) openHome(service_type)
}

/** The screens of orders and loads on the way. */
const LISTED_SCREENS = [
  ...SERVICES.filter(type => isFromList({ type })).map(type => routesOfJob(type)?.onTrip),
  'FoodPickupDetail',
]

/**
 * Whether the screen of an order or a load is open. A ride may take its place: the driver may have accepted a ride, or
 * been given one, without the phone knowing of it.
 */
export function isAtListedJob(): boolean {
  const name = navigationRef.isReady() ? navigationRef.getRootState()?.routes.at(-1)?.name : undefined
  return LISTED_SCREENS.includes(name)
}

/**
 * Whether the driver's home or a job is open. Else the application has only just started, or he has tapped on a notice and
 * looks at what that has opened. He is led to his work from there.
 */
export const isSettled = (): boolean => openScreens().some(({ name }) => name === 'Home' || isJobScreen(name))

/**
 * A ride, rental or parcel runs, and its screen is not open: what it waited for was called off while the driver looked at
 * his lists or at another job. A request leads him to his work itself.
 */
function isOutOfSight(): boolean {
  const { session, trip } = store.getState()
  const { id, type } = trip.currentTrip
  // If its screen is open beneath others, the driver has gone on from there himself.
  if (!session.isOnline || !isBusy() || endedJob() || isOpenFor(routesOfJob(type)?.onTrip, id)) return false
  return isSettled() && !isRequestPopup(NavigationService.getRoute()?.name)
}

function bringIntoSight(): void {
  // Whatever has made it the running job may be about to open it.
  if (isOutOfSight()) queueMicrotask(() => isOutOfSight() && openWork())
}
store.subscribe(bringIntoSight)
followScreens(bringIntoSight)

type NewJob = {
  /** What the job's screen gets as `trip`. By default that is only the id. */
  record?: { id: Id }
  /** The job's screen may be open already, because the server has named the job in the meantime. */
  isOpenAlready?: boolean
  /** Since the driver has accepted the job, he has gone on with something else. */
  hasGoneOn?: boolean
}

/** A job has just become the driver's, in whatever way. It opens, or he is told that it waits. */
export function openNewJob(
  job: CurrentTrip & { id: Id },
  { record = { id: job.id }, isOpenAlready, hasGoneOn }: NewJob = {},
): void {
  if (!isBehindAnother(job)) isOpenAlready || openKeptEnd() || openJob(job.type, record)
  else if (hasGoneOn) tellOfOwn('given', job)
  else showToast(Strings.job_waits)
}

/**
 * The driver has tried to take a third job. His running job opens instead, and he is told why. Without that he would think
 * that this is the new job.
 */
export function refuseThirdJob(): void {
  openWorkOrHome()
  showErrorToast(Strings.hands_full)
}

/** The driver has chosen a job that has to wait. The one that it waits for opens instead, and he is told why. */
export function refuseChoice(): void {
  openWorkOrHome()
  showToast(Strings.job_waits)
}

/** Goes back to the screen beneath, or to the driver's work if there is none. Can be used as a back handler. */
export function goBackOrToWork(fromListOf?: Service): true {
  if (navigationRef.isReady() && navigationRef.canGoBack()) NavigationService.goBack()
  else openWorkOrHome(fromListOf)
  return true
}
