import { useFocusEffect, useNavigation } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react'
import { useSelector } from 'react-redux'
import { TRIP_TYPE_FOOD_DELIVERY, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import { listenToAll } from '#/core/EventBus'
import { isJobScreen } from '#/core/navigation/jobRoutes'
import { followScreens, openScreens } from '#/core/navigation/NavigationService'
import type { HomeDrawerParams } from '#/core/navigation/params/shell'
import { isSameJob } from '#/core/store/jobNames'
import { type State, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { LocationPermissionHelper } from '#/features/home/LocationPermissionHelper'
import { useLinkLost } from '#/jobs/useLinkLost'
import { askToGoOffline, resumeGoingOffline, takeOffline } from '#/live/channel/goOffline'
import { chooseServicesInHand } from '#/live/channel/goOnlineForWork'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { compareNotes } from '#/live/inHand/compareNotes'
import { isFromList, putDown, workInHand } from '#/live/inHand/heldJobs'
import { dueJobs, listedJobs } from '#/live/inHand/listedJobs'
import { isListOpen, openListOf } from '#/live/inHand/ownLists'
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

const OWNER = 'MainHome'

/** The service whose panel is shown. */
export type SelectedService = {
  id: number
  /** The driver is called to his own jobs there, not to the open ones. */
  isOpen: boolean
}

/**
 * The one asked for, else that of the work in hand, else the first that the driver is online for; none when he is online
 * for nothing.
 */
function firstSelected(asked: number | undefined, isOwn?: boolean): SelectedService | undefined {
  const [work] = workInHand()
  const [first] = store.getState().session.HomeArray
  const id = asked ?? work?.type ?? first?.service_type_id
  if (id === undefined || !(work || first)) return undefined
  return { id, isOpen: isOwn ?? (asked === TRIP_TYPE_FOOD_DELIVERY || work?.type === id) }
}

/** Without it the driver cannot be found: he is asked each time he comes back. */
async function askForLocation(): Promise<void> {
  try {
    await LocationPermissionHelper.askForLocationPermission(() => {
      getLatestLocation().catch(error => console.log('No position for the online home', error))
    })
  } catch (error) {
    console.log('Location permission', error)
  }
}

/** Asked as the home is drawn, too: its script may come only after the navigator has told of the new routes. */
const isJobBeneath = () => isJobScreen(openScreens()[0]?.name ?? '')

export function useOnlineHome({ service_type: asked, isOwn: isToOwn }: HomeDrawerParams['MainHome'] = {}) {
  /** A list may be closed, or a notice tapped, by a driver who does not work its service. */
  const [askedService] = useState(() => (isShown(asked) ? asked : undefined))
  const [selectedService, setSelectedService] = useState(() => firstSelected(askedService, isToOwn))
  const { isLost, onRetry } = useLinkLost()

  function onSelectService(id: number, isOpen = false): void {
    setSelectedService({ id, isOpen })
    if (id !== TRIP_TYPE_FOOD_DELIVERY) checkLowbalance(id)
  }

  const start = useEffectEvent(() => {
    // He finds it in its list.
    if (store.getState().trip.currentTrip.type === TRIP_TYPE_FOOD_DELIVERY) putDown()
    chooseServicesInHand()
    startMQTTService()
    resumeGoingOffline()
    // The navigator tells of its new routes only after the effects of its screens.
    if (askedService === undefined) queueMicrotask(() => openListOf(workInHand()[0]))
  })
  const turns = useTurns()
  /**
   * What the platform holds against him acts only when his work is done, so it is looked for again then. Until there is an
   * answer he might wait for jobs that nobody offers him.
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
  /** He wants to see its jobs. For the service that he has before him nothing is asked anew. */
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
  const known = useRef(listed)
  /** The server has not told yet what he had before: the phone may have been closed as he got it. */
  const isOpening = useRef(askedService === undefined)
  const navigation = useNavigation()
  const followWork = useEffectEvent(() => {
    const before = known.current ?? []
    // What the platform gives him while he is here. Of a booking he is reminded.
    const isToOpen = (job: CurrentTrip) => isFromList(job) || isOpening.current
    const work = dueJobs().find(job => isToOpen(job) && !before.some(each => isSameJob(each, job)))
    const isHere = navigation.isFocused()
    // Then he is led to it once he is back.
    if (work && !isHere && !isListOpen(work)) return
    known.current = listedJobs()
    if (work?.type && isHere) {
      chooseServicesInHand()
      onSelectService(work.type, true)
      openListOf(work)
      return
    }
    // What it takes from him may leave an empty list before him, while other work waits.
    const isShown = ({ type }: CurrentTrip) => type === selectedService?.id
    const [other] = workInHand()
    if (other?.type && before.some(isShown) && !listedJobs().some(isShown)) onSelectService(other.type, true)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: it reads the list itself
  useEffect(() => followWork(), [listed])
  useEffect(() => followScreens(() => followWork()), [])

  const isAboveJob = useSyncExternalStore(followScreens, isJobBeneath)

  useFocusEffect(
    useCallback(() => {
      if (!isWorking) return
      askForLocation()
      queueMicrotask(async () => {
        await compareNotes()
        isOpening.current = false
      })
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
