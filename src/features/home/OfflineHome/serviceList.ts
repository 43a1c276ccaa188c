import { EditionConfig } from '#/config/edition/EditionConfig'
import type { CheckResult } from './checkService'
import type { OfferedService } from './OfferedService'
import { NOT_CHECKED, OUT_OF_AREA, type ServiceEligibilityError } from './ServiceEligibilityError'

/** The offline home's services, and what keeps the driver from going online with them. */
export type ServiceList = {
  services: OfferedService[]
  /** Counts the lists: what was found out about an earlier one says nothing of the present. */
  version: number
  loading: boolean
  /** The driver has asked for the load, or has just come back from mending something. */
  refreshing: boolean
  hasLoadFailed: boolean
  /**
   * An error of plan or balance was found. Ends with the next good check, when he lets that service go for others, and when
   * he comes back from mending it.
   */
  isBlocked: boolean
  /** An area error was found. No screen mends that, so it ends in one of the first two ways. */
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
 * Each new choice starts afresh: services that had errors lose them, and the driver's choice with them. Where all are checked
 * at once he has no choice, and each keeps what its own check has found.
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
      // With the others that he has chosen he can work: they have passed their checks.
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
      const { errors, isAnswered } = change
      const choice = isAnswered ? { isSelected: true } : {}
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

/** Nothing but driving mends it. */
export const isElsewhere = ({ errors }: OfferedService): boolean =>
  errors.some(({ endsInRegion }) => endsInRegion)

/** Its last check got no answer. He stays offline until it is checked, or he chooses another. */
const isUnchecked = ({ errors }: OfferedService) => errors.some(({ id }) => id === NOT_CHECKED)

/** What the driver can go online with. */
export const getSelectedServices = ({ services }: Pick<ServiceList, 'services'>): OfferedService[] =>
  services.filter(({ isSelected, errors }) => isSelected && errors.length === 0)

/** Whether what was found keeps him offline. Where all are checked at once he cannot choose, so one that is good is enough. */
export function isHeldBack(list: ServiceList): boolean {
  if (EditionConfig.checkAllServiceForOnline && getSelectedServices(list).length > 0) return false
  return list.isBlocked || list.isOutOfArea || list.services.some(isUnchecked)
}
