import isEqual from 'fast-deep-equal'
import { useEffect, useEffectEvent } from 'react'
import { AppState } from 'react-native'
import { useSelector } from 'react-redux'
import { BuildSettings } from '#/base/BuildSettings'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { State } from '#/core/store/store'
import { isServedAt } from '#/live/location/operationArea'
import { forgetQueue } from '#/live/location/queue'
import { subscribeToTopic } from '#/platform/push'
import { onceOnline } from '#/platform/reachability'
import type { OfferedService } from './OfferedService'
import { LOW_BALANCE, NOT_CHECKED, type ServiceEligibilityError } from './ServiceEligibilityError'
import { isElsewhere } from './serviceList'
import { useGoingOnline } from './useGoingOnline'
import { useServices } from './useServices'

/** In milliseconds. So often the home checks whether the driver has come into the area. */
const BETWEEN_LOOKS = 30_000

/** The drawer around the home. */
export type HomeNavigation = {
  openDrawer(): void
  addListener(event: 'focus', listener: () => void): () => void
}

export function useOfflineHome(navigation: HomeNavigation) {
  const { driverLocation, startUpdatingLocation, onlineAPI, checkLocationPermission } = useGoingOnline()
  const { list, getDashboardAPI, onRefresh, onMended, checkForError } = useServices(
    driverLocation,
    startUpdatingLocation,
  )

  const open = useEffectEvent(() => {
    // If the session has ended while he was in a queue, nothing has cleared that yet.
    forgetQueue()
    subscribeToTopic(`${BuildSettings.COMPANY_ID}_drivers`)
    checkLocationPermission()
  })
  useEffect(() => open(), [])

  // The settings decide which services are offered. If the driver has just signed in to another company, its settings
  // may arrive after this home has opened.
  const settings = useSelector(({ session }: State) => session.company_config, isEqual)
  const load = useEffectEvent(getDashboardAPI)
  // biome-ignore lint/correctness/useExhaustiveDependencies: it reads the settings itself
  useEffect(() => load(), [settings])

  const lookAgain = useEffectEvent(() => {
    // A list that is still loading is checked when it arrives.
    if (list.loading) return
    for (const [index, { service_type_id, errors }] of list.services.entries())
      if (errors.length > 0) checkForError(service_type_id, index, false)
  })
  useEffect(() => navigation.addListener('focus', () => lookAgain()), [navigation])
  // While the page was hidden, the driver may have come into the area, or paid his debts.
  useEffect(() => {
    let giveUp = () => {}
    const returns = AppState.addEventListener('change', state => {
      giveUp()
      if (state === 'active') giveUp = onceOnline(() => lookAgain())
    })
    return () => {
      giveUp()
      returns.remove()
    }
  }, [])

  // The driver may also come into the area while he looks at this screen.
  const lookForArea = useEffectEvent(async () => {
    // A hidden page gets no position until it shows again, and then all waiting questions would get it at once.
    if (AppState.currentState === 'background') return
    await startUpdatingLocation()
    const places = driverLocation.current ?? []
    const isServed = ({ service_type_id }: OfferedService) => isServedAt(places, [service_type_id])
    if (list.services.some(service => isElsewhere(service) && isServed(service))) lookAgain()
  })
  const canDriveThere = list.services.some(isElsewhere)
  useEffect(() => {
    if (!canDriveThere) return
    const timer = setInterval(() => lookForArea(), BETWEEN_LOOKS)
    return () => clearInterval(timer)
  }, [canDriveThere])

  // Most services cannot pass their check before the regions are known.
  const regions = useSelector(({ session }: State) => session.opearation_region)
  useEffect(() => {
    if (regions) lookAgain()
  }, [regions])

  /** Opens the screen on which the driver can solve the problem, or checks again. */
  function rechargeOrSubscription({ id }: ServiceEligibilityError, serviceType: number): void {
    if (id === NOT_CHECKED) {
      const index = list.services.findIndex(({ service_type_id }) => service_type_id === serviceType)
      checkForError(serviceType, index, false)
    } else if (id === LOW_BALANCE) NavigationService.push('WalletList', { onWalletBack: onMended })
    else NavigationService.push('SubscribeNow', { serviceType, onSubscribed: onMended })
  }

  return { list, onlineAPI, onRefresh, checkForError, rechargeOrSubscription }
}
