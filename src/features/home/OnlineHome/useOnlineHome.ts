import { useFocusEffect } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent, useState } from 'react'
import {
  NOTIFICATION_TYPE,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_PARCEL_DELIVERY,
} from '#/config/codes/Constants'
import { listenToAll } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { LocationPermissionHelper } from '#/features/home/LocationPermissionHelper'
import { useLinkLost } from '#/jobs/useLinkLost'
import { goOffline } from '#/live/channel/goOffline'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { compareNotes } from '#/live/inHand/compareNotes'
import { putDown } from '#/live/inHand/heldJobs'
import { getLatestLocation } from '#/live/location/LocationService'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { checkForCompanyEnabledService, checkLowbalance, getDriverActiveServiceTypes } from './chosenServices'
import { takeOpeningNotice } from './openingNotice'

const OWNER = 'MainHome'

/** The service whose panel is shown. */
export type SelectedService = {
  id: number
  /** A notice of open jobs has brought the driver here. */
  isOpen: boolean
}

/** The one asked for, else the first that the driver is online for; none when he is online for nothing. */
function firstSelected(asked: number | undefined): SelectedService | undefined {
  const [first] = store.getState().session.HomeArray
  return first && { id: asked ?? first.service_type_id, isOpen: asked === TRIP_TYPE_FOOD_DELIVERY }
}

function onClickOffline(): void {
  confirm({
    message: Strings.offline_msg,
    cancelable: true,
    atBottom: true,
    no: Strings.no.toUpperCase(),
    onYes: goOffline,
  })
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

export function useOnlineHome(askedService: number | undefined) {
  const [selectedService, setSelectedService] = useState(() => firstSelected(askedService))
  const { isLost, onRetry } = useLinkLost()

  function onSelectService(id: number, isOpen = false): void {
    setSelectedService({ id, isOpen })
    if (id !== TRIP_TYPE_FOOD_DELIVERY) checkLowbalance(id)
  }

  async function followOpeningNotice(): Promise<void> {
    const notice = await takeOpeningNotice()
    const { serviceAreadID } = store.getState().session
    if (notice?.type === NOTIFICATION_TYPE.broadcast) NavigationService.navigate('ScheduleMain')
    if (notice?.type === NOTIFICATION_TYPE.delivery_broadcast)
      NavigationService.navigate('FoodOrderTabs', { serviceAreadID })
    if (notice?.type === NOTIFICATION_TYPE.parcel_broadcast) onSelectService(TRIP_TYPE_PARCEL_DELIVERY, true)
  }

  /** Whether he may still work what he is online for. */
  const check = useEffectEvent((service = selectedService?.id) => {
    if (service !== undefined && service !== TRIP_TYPE_FOOD_DELIVERY) checkLowbalance(service)
    getDriverActiveServiceTypes()
  })
  const start = useEffectEvent((service: number) => {
    check(service)
    // He finds his orders in their list. One that another job waits for stays in hand, so that its end brings that up.
    const { currentTrip, nextTrip } = store.getState().trip
    if (currentTrip.type === TRIP_TYPE_FOOD_DELIVERY && nextTrip.id === undefined) putDown()
    startMQTTService()
    followOpeningNotice()
    checkForCompanyEnabledService()
  })
  const openFoodJobs = useEffectEvent(() => onSelectService(TRIP_TYPE_FOOD_DELIVERY, true))

  const [firstService] = useState(selectedService?.id)
  const isWorking = firstService !== undefined
  useEffect(() => {
    if (firstService === undefined) return goOffline()
    const stopListening = listenToAll(OWNER, {
      OnDeliveryBroadcast: () => openFoodJobs(),
      catch_up: () => check(),
    })
    start(firstService)
    return stopListening
  }, [firstService])

  useFocusEffect(
    useCallback(() => {
      if (!isWorking) return
      askForLocation()
      // The navigator tells of its new routes only after the effects of its screens.
      queueMicrotask(compareNotes)
    }, [isWorking]),
  )

  return { selectedService, isLinkLost: isLost, onSelectService, onRetry, onClickOffline }
}
