import { serviceOf } from '#/config/codes/services'
import type { DriverService } from '#/core/records/driver'
import { setSessionField, store } from '#/core/store/store'
import type { ListedJob } from '#/core/store/TripSlice'
import { takeOffline } from '#/live/channel/goOffline'
import { workInHand } from '#/live/inHand/heldJobs'
import { listedJobs } from '#/live/inHand/listedJobs'
import { DriverHomeApi, type Eligibility } from '#/net/clients/DriverHomeApi'
import { isSwitchedOff } from '#/rules/driverServices'

/** Whether the driver is online for the service, or has work of it in hand. */
export const isOwn = (service: number | undefined): boolean =>
  [
    ...store.getState().session.HomeArray.map(({ service_type_id }) => service_type_id),
    ...workInHand().map(({ type }) => type),
  ].includes(service)

/**
 * Whether the home shows the service: the driver works it, or has a booking of it, which he would find nowhere else.
 */
export const isShown = (service: number | undefined): boolean =>
  isOwn(service) || listedJobs().some(({ type }) => type === service)

/** The services among which the driver can choose at his home. */
export function shownServices(online: DriverService[], listed: ListedJob[]): DriverService[] {
  const isOnline = (service: number) => online.some(({ service_type_id }) => service_type_id === service)
  const booked = new Set(listed.flatMap(({ type }) => serviceOf(type) ?? []))
  const others = [...booked].filter(service => !isOnline(service))
  return [...online, ...others.map(service_type_id => ({ service_type_id }))]
}

/**
 * Removes all but these services from `HomeArray`, the list of those for which the driver is online. The services of
 * his work in hand stay, too.
 */
function keepServices(isKept: (service: number) => boolean): void {
  const { HomeArray } = store.getState().session
  const inHand = workInHand().map(({ type }) => type)
  const kept = HomeArray.filter(({ service_type_id: service }) => isKept(service) || inHand.includes(service))
  if (kept.length < HomeArray.length) store.dispatch(setSessionField('HomeArray', kept))
}

/** Removes from `HomeArray` the services that the company has switched off. */
export function checkForCompanyEnabledService(): void {
  const { company_config } = store.getState().session
  keepServices(service => !isSwitchedOff(service, company_config))
}

/**
 * Removes from `HomeArray` the services that the server no longer lists for the driver. If the server refuses or does
 * not answer, `onFailure` is called, and `onDone` after it.
 */
export function getDriverActiveServiceTypes(onDone: () => void, onFailure: () => void): void {
  DriverHomeApi.findServices(
    store.getState().session.user?.id ?? '',
    reply => {
      const listed = reply?.service_type_list?.map(({ service_type_id }) => service_type_id)
      if (listed) keepServices(service => listed.includes(service))
      onDone()
    },
    () => {
      onFailure()
      onDone()
    },
  )
}

const NOT_ALLOWED = 4002

/** In some replies the plan is missing, and then only the credit limit counts. */
const isBarred = ({ limit_crossed, subscription }: Eligibility) =>
  limit_crossed === 'Y' || subscription?.is_expired === 'Y' || subscription?.is_assigned === 'N'

/**
 * Takes the driver offline if he may no longer work the service. A service that he does not work needs no plan, so it
 * is not checked.
 */
export function checkLowbalance(service: number, onFailure = () => {}): void {
  if (!isOwn(service)) return
  DriverHomeApi.findEligibility(
    { service_type: service, driver_id: store.getState().session.user?.id },
    reply => {
      if (reply && isBarred(reply)) takeOffline()
    },
    errorCode => {
      if (errorCode === NOT_ALLOWED) takeOffline()
      else onFailure()
    },
  )
}
