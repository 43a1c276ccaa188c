import { EditionConfig } from '#/config/edition/EditionConfig'
import type { CheckResult } from './checkService'
import type { OfferedService } from './OfferedService'
import { NOT_CHECKED, OUT_OF_AREA, type ServiceEligibilityError } from './ServiceEligibilityError'

/** The services of the offline home, and what keeps the driver from going online. */
export type ServiceList = {
  services: OfferedService[]
  /** The number of this list. The result of a check that began with an earlier list is ignored. */
  version: number
  loading: boolean
  /** The list loads because the driver has pulled it down, or has just come back from solving a problem. */
  refreshing: boolean
  hasLoadFailed: boolean
  /**
   * The driver's plan or balance keeps him offline. Ends with the next good check, when he drops that service and can
   * work others, and when he comes back from the screen that solves the problem.
   */
  isBlocked: boolean
  /**
   * The driver is outside the area. Ends with the next good check, and when he drops that service and can work others.
   * No screen can solve this.
   */
  isOutOfArea: boolean
}

export type ServiceListChange =
  | { type: 'loading' }
  | { type: 'refreshing' }
  | { type: 'mended' }
  | { type: 'loaded'; services: OfferedService[]; version: number }
  | { type: 'not loaded' }
  | { type: 'dropped'; index: number }
  | { type: 'checking'; index: number }
  | ({ type: 'checked'; index: number; version: number } & CheckResult)

export const emptyList: ServiceList = {
  services: [],
  version: 0,
  loading: false,
  refreshing: false,
  hasLoadFailed: false,
  isBlocked: false,
  isOutOfArea: false,
}

const isAreaError = ({ id }: ServiceEligibilityError) => id === OUT_OF_AREA
const isLasting = ({ id }: ServiceEligibilityError) => id !== OUT_OF_AREA && id !== NOT_CHECKED

const replace = (services: OfferedService[], index: number, change: Partial<OfferedService>) =>
  services.map((service, place) => (place === index ? { ...service, ...change } : service))

/**
 * Each new choice starts afresh: services with errors lose these, and are no longer chosen. If the edition checks all
 * services at once, there is nothing to choose, and each service keeps its errors.
 */
const forgetErrors = (services: OfferedService[]) =>
  services.map(service =>
    service.errors.length > 0 && !EditionConfig.checkAllServiceForOnline
      ? { ...service, errors: [], isSelected: false }
      : service,
  )

export function serviceList(list: ServiceList, change: ServiceListChange): ServiceList {
  switch (change.type) {
    case 'loading':
      return { ...list, loading: true }
    case 'refreshing':
      return { ...list, refreshing: true }
    case 'mended':
      return { ...list, refreshing: true, hasLoadFailed: false, isBlocked: false }
    case 'loaded': {
      const { services, version } = change
      return { ...list, services, version, loading: false, refreshing: false, hasLoadFailed: false }
    }
    case 'not loaded':
      return { ...list, loading: false, refreshing: false, hasLoadFailed: true }
    case 'dropped': {
      const dropped = { isSelected: false, isLoading: false }
      const services = replace(forgetErrors(list.services), change.index, dropped)
      // The other chosen services have passed their checks, so the driver can work with them.
      const canWork = getSelectedServices({ services }).length > 0
      return {
        ...list,
        services,
        isBlocked: list.isBlocked && !canWork,
        isOutOfArea: list.isOutOfArea && !canWork,
      }
    }
    case 'checking': {
      const checked = { errors: [], isSelected: false, isLoading: true }
      return { ...list, services: replace(forgetErrors(list.services), change.index, checked) }
    }
    case 'checked': {
      if (change.version !== list.version) return list
      const { errors, isComplete } = change
      const choice = isComplete ? { isSelected: true } : {}
      const services = replace(list.services, change.index, { errors, isLoading: false, ...choice })
      const isGood = errors.length === 0
      return {
        ...list,
        services,
        isBlocked: !isGood && (list.isBlocked || errors.some(isLasting)),
        isOutOfArea: !isGood && (list.isOutOfArea || errors.some(isAreaError)),
      }
    }
  }
}

/** Whether the driver can only solve the problem by driving into a region. */
export const isElsewhere = ({ errors }: OfferedService): boolean =>
  errors.some(({ endsInRegion }) => endsInRegion)

/**
 * Whether the last check got no answer. The driver stays offline until it is repeated, or he chooses another service.
 */
const isUnchecked = ({ errors }: OfferedService) => errors.some(({ id }) => id === NOT_CHECKED)

/** The services with which the driver can go online. */
export const getSelectedServices = ({ services }: Pick<ServiceList, 'services'>): OfferedService[] =>
  services.filter(({ isSelected, errors }) => isSelected && errors.length === 0)

/**
 * Whether a problem keeps the driver offline. If the edition checks all services at once, he cannot choose, so one good
 * service is enough.
 */
export function isHeldBack(list: ServiceList): boolean {
  if (EditionConfig.checkAllServiceForOnline && getSelectedServices(list).length > 0) return false
  return list.isBlocked || list.isOutOfArea || list.services.some(isUnchecked)
}
