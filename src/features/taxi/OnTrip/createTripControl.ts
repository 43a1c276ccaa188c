import { type Coordinates, isKnownPlace, metresBetween, placeOf } from '#/base/geo'
import { listOf } from '#/base/listOf'
import { STATUS_ACCEPTED, STATUS_ARRIVED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import type { FareResult } from '#/config/codes/TripPricing'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { TripRecord } from '#/core/records/taxi'
import { note, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import { concernsJob, type JobEvent } from '#/jobs/concernsJob'
import { createJobControl, type JobControl } from '#/jobs/OnTrip/createJobControl'
import { createMovementCheck } from '#/jobs/OnTrip/createMovementCheck'
import { confirmEnd } from '#/jobs/OnTrip/jobDialogs'
import { hasWaited, isWaiting, startStopWaiting, tellRiderOfWaiting } from '#/jobs/OnTrip/waitingPeriods'
import { createProposal, vehicleTypeChange } from '#/jobs/Ride/createProposal'
import { createRideLookUps } from '#/jobs/Ride/createRideLookUps'
import { firstRideState, type RideState } from '#/jobs/Ride/rideState'
import { isStranger } from '#/live/events/isStranger'
import { leaveFromQueue } from '#/live/location/queue'
import { tripApi } from '#/net/clients/tripApi'
import { Strings } from '#/strings/Strings'
import { createScreenState } from '#/ui/createScreenState'
import { showToast } from '#/ui/dialogs/toasts'
import { getPricingForOnTripMeter } from './getPricingForOnTripMeter'
import { storedTrip, taxiService } from './taxiService'
import { luggageChange, onChangeLuggageOnceArrived, onChangeVehicleTypeClicked } from './tripChanges'

export type OnTripState = RideState & {
  /** The fare so far, while the trip runs. */
  pricingOnTrip?: FareResult
}

/** In metres. Two places that are closer together than this count as the same, however their addresses are written. */
const ELSEWHERE = 20

/** The stops of a trip with its rider aboard, the destination last. */
const wayOf = ({ way_points, dropoff_latitude, dropoff_longitude }: TripRecord): Coordinates[] =>
  [...listOf(way_points), { latitude: dropoff_latitude, longitude: dropoff_longitude }]
    .map(({ latitude, longitude }) => placeOf(latitude, longitude))
    .filter(isKnownPlace)

const isSameWay = (one: readonly Coordinates[], other: readonly Coordinates[]): boolean =>
  one.length === other.length &&
  one.every((place, index) => metresBetween(place, other[index] ?? place) <= ELSEWHERE)

/**
 * The control of a taxi trip. In addition to what the control of every job does, it sees to the waiting times, the
 * running fare, the pickup queue and changes of the booking.
 */
export function createTripControl(params: RouteParams['OnTrip']) {
  const screen = createScreenState<OnTripState>(firstRideState)
  const { read, write } = screen
  const lookUps = createRideLookUps(screen, taxiService.type, tripApi)
  const vehicleType = createProposal(
    {
      ...vehicleTypeChange,
      agreed: 'vehicletype_change',
      declined: 'CancelVehicleTypeChange',
      outlivesWithdrawal: true,
    },
    screen,
    () => job,
  )
  const luggage = createProposal(luggageChange, screen, () => job)
  const movement = createMovementCheck({
    isWaiting: () => isWaiting(read().trip),
    startStop: startStopWaitingTimer,
  })

  let hasLeftQueue = false

  const isAt = (status: number) => Number(read().trip.trip_status) === status
  const isOfTrip = (event: JobEvent | undefined) =>
    job.isRunning() && concernsJob(event, job.id, taxiService.type)

  /**
   * For a street pickup the driver chooses the destination himself. The server does not get it, so only the phone knows
   * it.
   */
  function chosenDropoff(trip: TripRecord): TripRecord | undefined {
    if (trip.dropoff_location || Number(trip.dropoff_latitude)) return undefined
    const { dropoff_location, dropoff_latitude, dropoff_longitude } = storedTrip(trip.id) ?? {}
    if (Number(trip.is_manual) && Number(dropoff_latitude))
      return { dropoff_location, dropoff_latitude, dropoff_longitude }
    const { address, region } = params?.destination ?? {}
    return (
      region && {
        dropoff_location: address,
        dropoff_latitude: region.latitude,
        dropoff_longitude: region.longitude,
      }
    )
  }

  /**
   * Tells the driver when the rider has changed the destination or the stops. The server's first record has nothing to be
   * compared with: the request may have named fewer stops, and the driver may have chosen the destination himself.
   */
  function noteWay(trip: TripRecord): void {
    const name = { type: taxiService.type, id: trip.id }
    const [before, way] = [notesOf(name).way, wayOf(trip)]
    if (before && isSameWay(before, way)) return
    if (before) showToast(Strings.destination_changed)
    note(name, { way })
  }

  /**
   * A driver who has reached his rider, or has set out for a booked trip, no longer waits in the queue. The trip loads
   * twice as the screen opens, so this must run only once.
   */
  function endQueueing(): void {
    if (hasLeftQueue || !store.getState().session.is_in_queue) return
    hasLeftQueue = true
    leaveFromQueue()
  }

  /**
   * The rider is aboard, so the waiting at the pickup ends, and the running fare needs the prices. The phone may learn
   * only from the server's record that he is aboard.
   */
  function noteDeparture(trip: TripRecord): void {
    if (EditionConfig.waitingTimerEnabled && isWaiting(trip, STATUS_ARRIVED)) startStopWaitingTimer()
    if (EditionConfig.onTripPricing && !trip.pricing)
      lookUps.ask(`pricing ${trip.vehicle_type_id}`, onFailure => getPricingForOnTripMeter(trip, onFailure))
  }

  function startStopWaitingTimer(): void {
    if (!job.isRunning()) return
    movement.restart()
    startStopWaiting(read().trip)
  }

  const job: JobControl = createJobControl<TripRecord>(taxiService, screen, params?.trip, {
    beforeStep: confirmEnd,

    adapt: trip => ({ ...lookUps.withoutOldVehicleType(trip), ...chosenDropoff(trip) }),

    onApplied(trip, cause) {
      if (cause === 'load') noteWay(trip)
      vehicleType.look(trip)
      luggage.look(trip)
      if (cause !== 'step' && !isAt(STATUS_ACCEPTED)) endQueueing()
      if (isAt(STATUS_ARRIVED) && EditionConfig.waitingTimerEnabled && !hasWaited(trip))
        startStopWaiting(trip)
      if (isAt(STATUS_IN_PROGRESS)) noteDeparture(trip)
      lookUps.getRider(trip)
      lookUps.getVehicleType(trip)
    },

    onPosition(fix) {
      if (EditionConfig.waitingTimerEnabled && isAt(STATUS_IN_PROGRESS)) movement.collect(fix)
    },

    onStop() {
      lookUps.stop()
      movement.stop()
      vehicleType.stop()
      luggage.stop()
    },

    listeners: {
      ...vehicleType.listeners,
      ...luggage.listeners,
      clock_set: () => tellRiderOfWaiting(read().trip),
      destination_change: event => isOfTrip(event) && job.reload(),
      onWaitingTimer(event) {
        const { trip } = read()
        if (isOfTrip(event) && !isStranger(event?.from_id, trip)) tellRiderOfWaiting(trip)
      },
      onPricingChange: pricingOnTrip => write({ pricingOnTrip }),
    },
  })

  return {
    screen,
    control: {
      ...job,
      startStopWaitingTimer,
      onChangeVehicleTypeClicked: () => onChangeVehicleTypeClicked(read().trip, vehicleType),
      onChangeLuggageOnceArrived: () => onChangeLuggageOnceArrived(read().trip, luggage),
    },
  }
}

export type TripControl = ReturnType<typeof createTripControl>['control']
