import { PixelRatio } from 'react-native'
import { EventBus } from '#/app/core/EventBus'
import { NavigationService } from '#/app/core/navigation/NavigationService'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import type { TripRecord } from '#/app/core/records/taxi'
import { setSessionField, setTripField, store } from '#/app/core/store/store'
import type { LocationFix } from '#/base/geo'
import type { Id } from '#/base/ids'
import { isSameId } from '#/base/ids'
import {
  PRICE_CALCULATION_TYPE_MANUAL,
  RIDE_ALREADY_CANCELED,
  STATUS_ACCEPTED,
  STATUS_ADMIN_CENCELED,
  STATUS_ARRIVED,
  STATUS_COMPLETED,
  STATUS_DRIVER_CANCCELED,
  STATUS_IN_PROGRESS,
  STATUS_RIDE_CANCELED,
  TRIP_TYPE_NORMAL,
} from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Utils } from '#/config/resources/Utils'
import { concernsJob, type JobEvent } from '#/features/jobs/concernsJob'
import { createDriverMarker } from '#/features/jobs/OnTrip/createDriverMarker'
import { createJobPoll } from '#/features/jobs/OnTrip/createJobPoll'
import { createMovementCheck } from '#/features/jobs/OnTrip/createMovementCheck'
import { createRoad } from '#/features/jobs/OnTrip/createRoad'
import { createScreenState } from '#/features/jobs/OnTrip/createScreenState'
import { sendSos } from '#/features/jobs/OnTrip/sendSos'
import {
  hasWaited,
  isWaiting,
  startStopWaiting,
  tellRiderOfWaiting,
  unixNow,
} from '#/features/jobs/OnTrip/waitingPeriods'
import {
  increaseLocationFrequency,
  restartMqttService,
  startMQTTService,
} from '#/live/channel/LiveChannelService'
import { dropTrip, leaveDroppedTrip } from '#/live/events/dropTrip'
import { isStranger } from '#/live/events/isStranger'
import type { FareResult } from '#/live/fare/FareCalculator'
import { leaveFromQueue } from '#/live/location/queue'
import { tripApi } from '#/net/clients/tripApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { device } from '#/platform/device'
import { type StringKey, Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showFailureToast } from '#/ui/dialogs/toasts'
import type { MapRef } from '#/ui/MyMap/createMapRef'
import { askToCancel, type OnCancel } from './askToCancel'
import { describeEnd, leaveCompletedTrip } from './completeTrip'
import { confirmEnd } from './confirmEnd'
import { createTripLookUps } from './createTripLookUps'
import { getPricingForOnTripMeter } from './getPricingForOnTripMeter'
import { firstOnTripState, measuredRoad } from './onTripState'
import { readPassenger } from './readPassenger'
import { addToll, nextStop } from './sideActions'
import { isFinished, isInHand, keepTrip, storedTrip } from './tripStore'
import { waitedSeconds } from './waitedSeconds'

const ROUTE = 'OnTrip'

/** Milliseconds. */
const BEFORE_RELOAD = 80
const BEFORE_RETRY = 5000
const BEFORE_RATINGS = 800

const NOTICES: { readonly [status: number]: StringKey | undefined } = {
  [STATUS_RIDE_CANCELED]: 'user_cancelled_trip',
  [STATUS_ADMIN_CENCELED]: 'admin_cancelled_trip',
}

const noticeOf = ({ trip_status }: TripRecord) => NOTICES[Number(trip_status)]

/** Kept beyond the screen: it may be opened anew, after a request, before the server has answered. */
let tripAskedToEnd: Id | undefined

/**
 * Carries one taxi trip from its acceptance to its end, for as long as its screen is open. Replies and events may come
 * at any time, and in any order: each acts only while it is this trip that runs.
 */
export function createTripControl(params: RouteParams['OnTrip']) {
  const { trip: slice } = store.getState()
  const tripId = params?.trip.id ?? slice.trip?.id ?? slice.currentTrip.id

  const screen = createScreenState(firstOnTripState)
  const { read, write } = screen
  const driver = createDriverMarker()
  const road = createRoad(ROUTE, ({ path, ...rest }) => {
    // The phone measures a street pickup itself.
    write(read().trip.is_manual ? { path } : { path, ...rest })
  })
  const lookUps = createTripLookUps(screen)
  const movement = createMovementCheck(startStopWaitingTimer)
  const poll = createJobPoll(checkTrip)

  let phase: 'running' | 'ending' | 'completed' | 'over' = 'running'
  let isOpen = false
  let hasLeftQueue = false
  let destination = params?.destination
  let map: MapRef | undefined

  const isRunning = () => phase === 'running' && isInHand(tripId)

  /** Leaves a trip that is over, or stays on what lies above until the driver comes back. */
  function resetToHome(): void {
    if (phase !== 'over' || !isOpen || NavigationService.getRoute()?.name !== ROUTE) return
    AlertDialog.hide()
    BottomAlertDialog.hide()
    leaveDroppedTrip()
    RemoteLogger.setDefaultAttribute('label', '')
  }

  function end(notice?: StringKey): void {
    if (phase === 'completed' || phase === 'over') return
    phase = 'over'
    poll.stop()
    movement.stop()
    if (tripId === undefined || isInHand(tripId)) dropTrip()
    write({ showProgress: false, showMeterPopup: false })
    resetToHome()
    if (notice) Utils.showFlashMessage(Strings[notice])
  }

  /** The server says that the trip is over. The reply to an end that this phone asked for may have been lost. */
  function endAs(trip: TripRecord): void {
    if (Number(trip.trip_status) === STATUS_COMPLETED && isSameId(tripAskedToEnd, tripId))
      complete({ ...read().trip, ...trip })
    else end(noticeOf(trip))
  }

  async function getPathDirections(fix?: LocationFix): Promise<void> {
    const stop = nextStop(read().trip)
    await road.lead(stop, fix)
    const position = fix ?? store.getState().session.current_location?.region
    if (!map || !isOpen || !position || !EditionConfig.onTripMapFit) return
    const edge = device.isIOS ? 100 : 100 - 50 / PixelRatio.get()
    const target = { latitude: Number(stop.latitude), longitude: Number(stop.longitude) }
    map.fitToCoordinates([position, target], { edgePadding: { top: edge, bottom: edge } })
  }

  /** A driver with a rider no longer waits in line. One opening loads the trip twice. */
  function leaveQueue(): void {
    if (hasLeftQueue || !store.getState().session.is_in_queue) return
    hasLeftQueue = true
    leaveFromQueue()
  }

  function noteArrival(trip: TripRecord, isJustNow: boolean): void {
    if (EditionConfig.waitingTimerEnabled) {
      if (!hasWaited()) startStopWaiting(trip)
    } else if (isJustNow || !store.getState().session.tripArrivedTime) {
      store.dispatch(setSessionField('tripArrivedTime', unixNow()))
    }
  }

  function setManualTripTimeAndDistance(trip: TripRecord): void {
    if (!trip.is_manual) return
    const { startTimeStamp } = store.getState().trip
    if (startTimeStamp) write(measuredRoad(trip, startTimeStamp))
    else store.dispatch(setTripField('startTimeStamp', Date.now()))
  }

  function onTripResponse(received: TripRecord) {
    if (isFinished(received)) return endAs(received)
    const trip: TripRecord = {
      ...received,
      id: received.id ?? received.trip_id,
      ...(destination && {
        dropoff_location: destination.address,
        dropoff_latitude: destination.region.latitude,
        dropoff_longitude: destination.region.longitude,
      }),
    }
    const status = Number(trip.trip_status)
    keepTrip(trip)
    RemoteLogger.setDefaultAttribute('label', String(trip.id))
    write({ trip, loading: !!trip.user_id && !trip.user && read().loading })
    getPathDirections()
    if (status !== STATUS_ACCEPTED) leaveQueue()
    if (status === STATUS_ARRIVED) noteArrival(trip, false)
    if (status === STATUS_IN_PROGRESS && EditionConfig.onTripPricing && !trip.pricing)
      getPricingForOnTripMeter(trip)
    lookUps.getRider(trip)
    lookUps.getVehicleType(trip)
  }

  function getTripDetailApi(): void {
    if (tripId === undefined || !isOpen) return
    const status = storedTrip(tripId)?.trip_status
    tripApi.getTripDetails(
      tripId,
      ({ trip }) => {
        if (!isOpen || phase !== 'running') return
        const stored = storedTrip(tripId)
        if (status !== undefined && !stored) return
        // The trip has moved on since the question: the answer tells of the past.
        if (stored?.trip_status !== status) return getTripDetailApi()
        increaseLocationFrequency(true)
        // Some records name no rider. He is known from his own by then.
        onTripResponse({ ...stored, ...readPassenger(trip), user: trip.user ?? stored?.user })
      },
      () => {
        write({ loading: false })
        // A request tells too little to end its trip by: not even that the fare is the meter's.
        if (storedTrip(tripId)?.price_type === undefined) setTimeout(getTripDetailApi, BEFORE_RETRY)
      },
    )
  }

  /** Looks whether the trip has ended unnoticed. */
  function checkTrip(): void {
    if (tripId === undefined) return
    tripApi.getTripDetails(tripId, ({ trip }) => {
      if (!isOpen || phase !== 'running') return
      if (isFinished(trip)) endAs(trip)
      else lookUps.getRider(read().trip)
    })
  }

  function startStopWaitingTimer(): void {
    if (!isRunning()) return
    movement.restart()
    startStopWaiting(read().trip)
  }

  const stepOf = ({ driver_id, user_id, is_schedule }: TripRecord) => ({
    _path: tripId ?? '',
    driver_id: driver_id || store.getState().session.user?.id,
    user_id: user_id || undefined,
    is_schedule,
  })

  function onStatusChanged(trip_status: number): void {
    write({ showProgress: false })
    if (!isRunning()) return
    const trip = { ...storedTrip(tripId), ...read().trip, trip_status }
    keepTrip(trip)
    write({ trip })
    if (trip_status === STATUS_ARRIVED) noteArrival(trip, true)
    if (trip_status === STATUS_IN_PROGRESS) {
      road.clear()
      store.dispatch(setSessionField('waitingTime', 0))
      if (EditionConfig.waitingTimerEnabled && isWaiting()) startStopWaitingTimer()
      if (EditionConfig.onTripPricing) getPricingForOnTripMeter(trip)
    }
    getPathDirections()
    lookUps.getRider(trip)
  }

  function updateTripStatus(status: number) {
    if (!isRunning() || read().showProgress) return
    if (status === STATUS_COMPLETED) return askForEnd()
    write({ showProgress: true })
    tripApi.updateTripStatus(
      { ...stepOf(read().trip), trip_status: status },
      () => onStatusChanged(status),
      (_message, errorCode) => {
        write({ showProgress: false })
        if (errorCode === RIDE_ALREADY_CANCELED) end()
      },
    )
  }

  function askForEnd() {
    if (Number(read().trip.price_type) === PRICE_CALCULATION_TYPE_MANUAL)
      return write({ showMeterPopup: true })
    if (!EditionConfig.endTripConfirmation) return void endTrip()
    confirmEnd(endTrip)
  }

  function complete(trip: TripRecord): void {
    if (phase === 'completed') return
    phase = 'completed'
    setTimeout(() => leaveCompletedTrip(trip), BEFORE_RATINGS)
  }

  function onEndRefused(): void {
    if (phase !== 'ending') return
    phase = 'running'
    write({ showProgress: false })
    // Nobody could end it a second time.
    checkTrip()
  }

  async function endTrip(meterFare?: string): Promise<void> {
    if (!isRunning()) return
    phase = 'ending'
    write({ showProgress: true })
    const place = await describeEnd(read().trip, meterFare)
    // Cancelled while its address was looked up.
    if (phase !== 'ending') return
    if (!place) {
      phase = 'running'
      write({ showProgress: false })
      return Utils.showErrorToast(Strings.msgNoLocationFound)
    }
    tripAskedToEnd = tripId
    ProgressDialog.show()
    const onSuccess = () => {
      ProgressDialog.hide()
      if (phase === 'ending') complete(read().trip)
    }
    tripApi.completeTrip(place, onSuccess, onEndRefused)
  }

  const cancel: OnCancel = (reason, isOwnWords) => {
    if (!isRunning()) return
    tripApi.updateTripStatus(
      {
        ...stepOf(read().trip),
        trip_status: STATUS_DRIVER_CANCCELED,
        ...(isOwnWords ? { other_cancel: String(reason) } : { reason_for_cancel: reason }),
      },
      () => end(),
      (message, errorCode) => {
        if (errorCode === RIDE_ALREADY_CANCELED) end()
        else showFailureToast(message, errorCode)
      },
      true,
    )
  }

  const onCancelled = (notice: StringKey) => (event: JobEvent) => {
    if (isSameId(event?.trip_id, store.getState().trip.nextTrip?.id))
      store.dispatch(setTripField('nextTrip', {}))
    else if (concernsJob(event, tripId)) end(notice)
  }

  const listeners: Record<string, (data: never) => void> = {
    current_location(fix: LocationFix) {
      if (phase === 'over') return
      getPathDirections(fix)
      const { trip } = read()
      if (EditionConfig.waitingTimerEnabled && Number(trip.trip_status) === STATUS_IN_PROGRESS)
        movement.collect(fix)
      driver.moveTo(fix)
      setManualTripTimeAndDistance(trip)
    },
    onUserCancel: onCancelled('user_cancelled_trip'),
    onAdminCancel: onCancelled('admin_cancelled_trip'),
    driver_change: onCancelled('driver_changed'),
    destination_change(event: JobEvent) {
      if (!concernsJob(event, tripId) || phase !== 'running') return
      Utils.showToast(Strings.destination_changed)
      destination = undefined
      road.clear()
      setTimeout(getTripDetailApi, BEFORE_RELOAD)
    },
    onWaitingTimer(event: JobEvent) {
      const { trip } = read()
      if (phase === 'running' && concernsJob(event, tripId) && !isStranger(event?.from_id, trip))
        tellRiderOfWaiting(trip)
    },
    MqttConnect() {
      write({ showGrayOutView: false })
      poll.end()
    },
    MqttDisconnect: () => poll.start(),
    disconnectOnDelay() {
      write({ showGrayOutView: true })
      // A link that never came up, as after a restart, is not told as broken.
      poll.start()
    },
    onPricingChange(fare?: FareResult) {
      if (fare) write({ pricingOnTrip: fare })
    },
  }

  /** The trip as the phone knows it. A request's own record still has the status with which it rang. */
  function showKnownTrip(): void {
    const stored = storedTrip(tripId)
    const given = params?.trip
    if (stored?.trip_status !== undefined) onTripResponse(stored)
    else if (given?.trip_status !== undefined)
      onTripResponse(isFinished(given) ? { ...given, trip_status: STATUS_ACCEPTED } : given)
  }

  return {
    subscribe: screen.subscribe,
    read,
    /** The driver's car, for the map. */
    cordinates: driver.place,

    /** Returns the function that closes the screen. */
    open(): () => void {
      isOpen = true
      BottomAlertDialog.hide()
      startMQTTService()
      store.dispatch(setTripField('newTripRequest', {}))
      for (const [key, listener] of Object.entries(listeners)) EventBus.listen(key, ROUTE, listener)
      if (tripId === undefined) end()
      else {
        showKnownTrip()
        if (phase === 'running') getTripDetailApi()
        setManualTripTimeAndDistance(read().trip)
      }

      return () => {
        isOpen = false
        for (const key of Object.keys(listeners)) EventBus.removeEventFromKey(key, ROUTE)
        if (isRunning() && Number(read().trip.trip_status) === STATUS_ARRIVED)
          store.dispatch(setSessionField('waitingTime', waitedSeconds(STATUS_ARRIVED)))
        movement.stop()
        poll.stop()
      }
    },

    resetToHome,
    onMapRef(ref: MapRef): void {
      map = ref
    },
    onUpdateStatus: updateTripStatus,
    onAddMeterFare(fare?: string): void {
      write({ showMeterPopup: false })
      if (fare) endTrip(fare)
    },
    startStopWaitingTimer,
    onCancelTrip: () => askToCancel(read().trip, cancel),
    onSos: () => sendSos(tripId ?? '', TRIP_TYPE_NORMAL),
    onChangeToll: (tolls: string) => write({ tolls }),
    onAddToll: () => addToll(read().trip, read().tolls),
    onRetry(): void {
      write({ showGrayOutView: false })
      restartMqttService()
    },
  }
}

export type TripControl = ReturnType<typeof createTripControl>
