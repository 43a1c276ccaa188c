import { useFocusEffect } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'
import { useSelector } from 'react-redux'
import { TRIP_TYPE_FOOD_DELIVERY, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import { listenToAll } from '#/core/EventBus'
import { isJobScreen } from '#/core/navigation/jobRoutes'
import { followScreens, openScreens } from '#/core/navigation/NavigationService'
import type { HomeDrawerParams } from '#/core/navigation/params/shell'
import { type State, store } from '#/core/store/store'
import { LocationPermissionHelper } from '#/features/home/LocationPermissionHelper'
import { checkPrecision } from '#/features/home/precisePosition'
import { tellIfUnreachable } from '#/features/home/tellIfUnreachable'
import { useLinkLost } from '#/jobs/useLinkLost'
import { askToGoOffline, takeOffline } from '#/live/channel/goOffline'
import { chooseServicesInHand } from '#/live/channel/goOnlineForWork'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { workInHand } from '#/live/inHand/heldJobs'
import { openListOf } from '#/live/inHand/ownLists'
import { getLatestLocation } from '#/live/location/LocationService'
import { useTurns } from '#/ui/turns'
import {
  checkForCompanyEnabledService,
  checkLowbalance,
  getDriverActiveServiceTypes,
  isOwn,
  isShown,
  shownServices,
} from './chosenServices'
import { useNewWork } from './useNewWork'

const OWNER = 'MainHome'

/** The service whose panel is shown. */
export type SelectedService = {
  id: number
  /** Shows the driver's own jobs, not the open ones that he could take. */
  isOpen: boolean
}

/**
 * The service that the caller asks for; otherwise that of the work in hand; otherwise the first for which the driver is
 * online. Returns nothing if he is online without any service.
 */
function firstSelected(asked: number | undefined, isToOwn?: boolean): SelectedService | undefined {
  const [work] = workInHand()
  const [first] = store.getState().session.HomeArray
  const id = asked ?? work?.type ?? first?.service_type_id
  if (id === undefined || !(work || first)) return undefined
  return { id, isOpen: isToOwn ?? (asked === TRIP_TYPE_FOOD_DELIVERY || work?.type === id) }
}

/** Without his position the driver gets no requests, so he is asked for it each time he comes back. */
async function askForLocation(): Promise<void> {
  try {
    await LocationPermissionHelper.askForLocationPermission(() => {
      getLatestLocation().catch(error => console.log('No position for the online home', error))
      checkPrecision().catch(error => console.log('No position for the online home', error))
      tellIfUnreachable()
    })
  } catch (error) {
    console.log('Location permission', error)
  }
}

/**
 * Whether the home lies above the screen of a running job. This is also read while the home is drawn: its code may load
 * only after the navigator has announced the new routes.
 */
const isJobBeneath = () => isJobScreen(openScreens()[0]?.name ?? '')

export function useOnlineHome({ service_type: asked, isOwn: isToOwn }: HomeDrawerParams['MainHome'] = {}) {
  /**
   * The service that the route names counts only if the home shows it: the driver may come from a list or a notice of a
   * service that he does not work.
   */
  const [askedService] = useState(() => (isShown(asked) ? asked : undefined))
  const [selectedService, setSelectedService] = useState(() => firstSelected(askedService, isToOwn))
  const { isLost, onRetry } = useLinkLost()

  function onSelectService(id: number, isOpen = false): void {
    setSelectedService({ id, isOpen })
    if (id !== TRIP_TYPE_FOOD_DELIVERY) checkLowbalance(id)
  }

  const start = useEffectEvent(() => {
    chooseServicesInHand()
    startMQTTService()
    // Deferred, because the navigator announces its new routes only after the effects of its screens.
    if (askedService === undefined) queueMicrotask(() => openListOf(workInHand()[0]))
  })
  const turns = useTurns()
  /**
   * Checks whether the driver may still work. If he may not, he is taken offline, but only when his work is done, so
   * this runs again then. It is repeated until an answer comes: otherwise he might wait for jobs that he is never
   * offered.
   */
  const check = useEffectEvent(() => {
    if (store.getState().session.isToGoOffline) {
      takeOffline()
      return
    }
    checkForCompanyEnabledService()
    const { hasFailed } = turns.next(() => check())
    getDriverActiveServiceTypes(() => {
      const { isOnline, HomeArray } = store.getState().session
      if (!isOnline) return
      const service = [askedService, HomeArray[0]?.service_type_id].find(isOwn)
      if (service === undefined) takeOffline()
      else if (service !== TRIP_TYPE_FOOD_DELIVERY) checkLowbalance(service, hasFailed)
    }, hasFailed)
  })
  /**
   * Called when the driver wants to see the jobs of a service, or has got a new one. If its panel is already open,
   * nothing is checked again.
   */
  const openPanel = useEffectEvent((service: number, isOpen: boolean) => {
    if (service === selectedService?.id) setSelectedService({ id: service, isOpen })
    else if (isShown(service)) onSelectService(service, isOpen)
  })

  const [firstService] = useState(selectedService?.id)
  const isWorking = firstService !== undefined
  useEffect(() => {
    if (firstService === undefined) {
      takeOffline()
      return
    }
    const stopListening = listenToAll(OWNER, {
      own_jobs: (service: number) => openPanel(service, true),
      OnDeliveryBroadcast: () => openPanel(TRIP_TYPE_FOOD_DELIVERY, true),
      OnParcelBroadcast: news => openPanel(TRIP_TYPE_PARCEL_DELIVERY, news.isOwn),
      catch_up: () => check(),
    })
    start()
    return stopListening
  }, [firstService])

  const hasWork = useSelector(() => workInHand().length > 0)
  useEffect(() => {
    if (isWorking && !hasWork) check()
  }, [isWorking, hasWork])

  const online = useSelector(({ session }: State) => session.HomeArray)
  const listed = useSelector(({ trip }: State) => trip.listedJobs)
  useNewWork({
    shown: selectedService?.id,
    show: service => onSelectService(service, true),
    isFree: askedService === undefined,
  })

  const isAboveJob = useSyncExternalStore(followScreens, isJobBeneath)

  useFocusEffect(
    useCallback(() => {
      if (isWorking) askForLocation()
    }, [isWorking]),
  )

  return {
    enabledServices: shownServices(online, listed ?? []),
    selectedService,
    isLinkLost: isLost,
    isAboveJob,
    onSelectService,
    onRetry,
    onClickOffline: askToGoOffline,
  }
}
