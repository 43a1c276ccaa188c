import type { StackScreenProps } from '@react-navigation/stack'
import { useEffect, useEffectEvent, useState } from 'react'
import { NavigationService } from '#/app/core/navigation/NavigationService'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import type { TaxiRequest, TripRecord } from '#/app/core/records/taxi'
import { setTripField, store } from '#/app/core/store/store'
import { isSameId } from '#/base/ids'
import {
  STATUS_ACCEPTED,
  STATUS_PROCESSING,
  STATUS_REJECTED,
  TRIP_TYPE_NORMAL,
} from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { isOnTrip } from '#/config/utils/isOnTrip'
import { isDisplayed } from '#/features/jobs/RequestPopup/isDisplayed'
import { usePickupDistance } from '#/features/jobs/RequestPopup/usePickupDistance'
import { type Refusal, useRequestPopup } from '#/features/jobs/RequestPopup/useRequestPopup'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { tripApi } from '#/net/clients/tripApi'
import { useRider } from './useRider'

export type NewRequestProps = StackScreenProps<RouteParams, 'NewRequestScreen'>

/** The request's trip in the form in which the taxi's screens pass it on. */
function toTripRecord({ trip, driver_id, user_id }: TaxiRequest, vehicle_type: string) {
  const { pickup_location: pickup, dropoff_location: dropoff } = trip?.locations ?? {}
  return {
    trip_status: Number(trip?.status ?? STATUS_PROCESSING),
    pickup_latitude: pickup?.latitude ?? undefined,
    pickup_longitude: pickup?.longitude ?? undefined,
    dropoff_latitude: dropoff?.latitude ?? undefined,
    dropoff_longitude: dropoff?.longitude ?? undefined,
    pickup_location: pickup?.address ?? undefined,
    dropoff_location: dropoff?.address,
    id: trip?.trip_id ?? '',
    driver_id,
    user_id,
    trip_type: TRIP_TYPE_NORMAL,
    vehicle_type,
  } satisfies TripRecord
}

function useVehicleType(id: TaxiRequest['driver_id']) {
  const [name, setName] = useState('')
  useEffect(() => {
    if (id) DriverProfileApi.getVehicleTypeDetail(id, ({ type = '' }) => setName(type))
  }, [id])
  return name
}

/** Asks the driver whether he takes a taxi trip, and leads him on from there. */
export function useNewRequest({ navigation, route }: NewRequestProps) {
  const { body, nextTrip = false } = route.params
  const { trip = {}, user_id } = body
  const { trip_id = '', is_schedule } = trip
  const [{ user, company_config }] = useState(() => store.getState().session)
  const driver_id = body.driver_id || user?.id
  const isAssigned = Number(trip.status) === STATUS_ACCEPTED
  const isScheduled = Number(is_schedule) === 1

  const { display_req_vehicle_type, display_destination_address, display_estimated_amount } =
    company_config?.request_config ?? {}
  const showVehicle = isDisplayed(display_req_vehicle_type)
  const vehicleType = useVehicleType(showVehicle ? trip.vehicle_type_id : undefined)

  const common = { _path: trip_id, driver_id, user_id }
  const operator = user?.operator_id ? { operator_id: user.operator_id } : {}

  /** Another trip runs, or began while this request was open. */
  function isNext(): boolean {
    return nextTrip || (isOnTrip() && !isSameId(store.getState().trip.currentTrip.id, trip_id))
  }

  /** From now on the phone knows that this trip is the driver's. */
  function keepTrip(): void {
    const kept = { id: trip_id, status: STATUS_ACCEPTED, type: TRIP_TYPE_NORMAL }
    if (isNext()) {
      store.dispatch(setTripField('nextTrip', kept))
      return
    }
    store.dispatch(setTripField('trip', { id: trip_id }))
    store.dispatch(setTripField('currentTrip', kept))
  }

  /** One that was the driver's from the start may be cancelled before he has seen it. */
  function forgetTrip(): void {
    const { currentTrip, nextTrip: next } = store.getState().trip
    if (isSameId(next.id, trip_id)) store.dispatch(setTripField('nextTrip', {}))
    if (isSameId(currentTrip.id, trip_id)) store.dispatch(setTripField('trip', {}))
  }

  function goForward(): void {
    if (isNext()) {
      keepTrip()
      NavigationService.reset('OnTrip')
    } else if (isScheduled) NavigationService.reset('ScheduleMain', { page: 1 })
    else NavigationService.reset('OnTrip', { trip: toTripRecord({ ...body, driver_id }, vehicleType) })
  }

  function goBack(): void {
    forgetTrip()
    if (isNext()) NavigationService.reset('OnTrip')
    else NavigationService.reset('Home', { screen: 'MainHome' })
  }

  const popup = useRequestPopup(navigation, {
    route: 'NewRequestScreen',
    jobId: trip_id,
    tripType: TRIP_TYPE_NORMAL,
    timeOut: body.request_time_out,
    isAssigned,
    cancellations: { onUserCancel: 'user_cancelled_trip', onAdminCancel: 'admin_cancelled_trip' },
    notificationId: NotificationIds.request,
    goBack,
    reject(how, onEnd) {
      const reasons = {
        refused: { is_schedule },
        late: { auto_reject: 'Y' },
        closed: { auto_reject: 'K', is_schedule },
      } as const satisfies Record<Refusal, object>
      tripApi.updateTripStatus(
        { ...common, trip_status: STATUS_REJECTED, ...reasons[how], ...operator },
        onEnd,
        onEnd,
        how === 'refused',
      )
    },
  })

  function forgetWaiting(): void {
    if (!isNext()) store.dispatch(setTripField('waitingTimers', undefined))
  }

  // A newer request may lie over this one by now. The rider waits all the same.
  const goOn = () => popup.leave(goForward, isScheduled ? undefined : keepTrip)
  const giveUp = () => popup.leave(goBack)

  /** Without a word from the server nobody knows whether it has heard the driver: then his rider would wait for ever. */
  function onAcceptFailed(_message: string, errorCode?: number) {
    if (errorCode !== undefined) return giveUp()
    const isHis = ({ trip_status, driver_id: taker }: TripRecord) =>
      Number(trip_status) === STATUS_ACCEPTED && isSameId(taker, driver_id)
    tripApi.getTripDetails(trip_id, reply => (isHis(reply.trip) ? goOn() : giveUp()), giveUp)
  }

  async function accept(): Promise<void> {
    if (!popup.take('accepted')) return
    forgetWaiting()
    const vehicle_id = await DriverProfileApi.getAssignedVehicleId()
    tripApi.updateTripStatus(
      {
        ...common,
        trip_status: STATUS_ACCEPTED,
        is_schedule,
        ...(vehicle_id && { vehicle_id }),
        ...operator,
      },
      goOn,
      onAcceptFailed,
    )
  }

  function confirm(): void {
    forgetWaiting()
    popup.leave(goForward)
  }

  const open = useEffectEvent(() => {
    if (driver_id) tripApi.sendACK({ driver_id, trip_id })
    if (isAssigned && !isScheduled) keepTrip()
  })
  useEffect(() => open(), [])

  return {
    ...popup,
    ...usePickupDistance(trip.locations?.pickup_location, { withPath: EditionConfig.showPathOnNewRequest }),
    ...useRider(user_id),
    trip,
    isAssigned,
    showVehicle,
    showDestination: isDisplayed(display_destination_address),
    showPrice: isDisplayed(display_estimated_amount),
    vehicleType,
    onAccept: isAssigned ? confirm : accept,
    onReject: EditionConfig.requestRejectConfirmation ? popup.askConfirmationForReject : popup.rejectRequest,
  }
}
