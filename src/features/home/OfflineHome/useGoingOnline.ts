/*
 * Takes the driver from his press to goOnline by way of his position and the region. The functions
 * form a circle: onlineAPI without a stored position calls checkLocationPermission, which leads to
 * startUpdatingLocation, and that returns to onlineAPI with the same services. They share
 * driverLocation, in which undefined means that the position must be read first. Calls without
 * services only refresh that position, and show neither a spinner nor an error toast.
 */
import { useRef } from 'react'
import type { Coordinates } from '#/base/geo'
import { keepAsker, rememberAsker } from '#/core/navigation/asker'
import type { DriverService } from '#/core/records/driver'
import { store } from '#/core/store/store'
import { LocationPermissionHelper } from '#/features/home/LocationPermissionHelper'
import { showWayToPrecise } from '#/features/home/precisePosition'
import { workInHand } from '#/live/inHand/heldJobs'
import { findPreciseLocation, getLatestLocation } from '#/live/location/LocationService'
import { isServedAt, untilRegionsKnown } from '#/live/location/operationArea'
import { surePlaces } from '#/live/location/surePlaces'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { Slack } from '#/net/reports/Slack'
import { isPreciseAllowed, isReliable } from '#/platform/position'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useTurns } from '#/ui/turns'
import { getActiveRide } from './getActiveRide'
import { goOnline } from './goOnline'

/**
 * A missing region, missing geofences and an empty list are all reported, but the answer still
 * comes from isServedAt.
 */
function isInsideRegion(places: readonly Coordinates[], services: DriverService[]): boolean {
  if (!store.getState().session.opearation_region?.geofences?.length) {
    Slack.post({
      event: 'Empty Geofence',
      message: 'Driver is out of geofence when trying to online due to empty geofence',
    })
  }
  return isServedAt(
    places,
    services.map(({ service_type_id }) => service_type_id),
  )
}

const showOutOfRegion = () =>
  AlertDialog.show({
    title: Strings.out_of_geofence,
    message: Strings.out_of_geofence_msg,
    positiveButton: { title: Strings.Dismiss, onPress: () => AlertDialog.hide() },
    cancelable: true,
  })

/** After so many milliseconds the driver reads what he waits for. */
const SHORT_SEARCH = 4000

/** Reads the driver's position, and puts him online if his company works there. */
export function useGoingOnline() {
  // A ref, so that a new position does not redraw the screen and code that runs after a wait reads
  // the latest value.
  const driverLocation = useRef<readonly Coordinates[]>(undefined)
  const turns = useTurns()

  async function onlineAPI(services: DriverService[]): Promise<void> {
    // Work in hand comes first: such a driver goes online without a position and wherever he is.
    if (workInHand().length > 0) return goOnline(services)
    const places = driverLocation.current
    if (!places) return checkLocationPermission(services)
    // Must come before the check of the region, which would otherwise report an empty geofence
    // while the regions are still on their way.
    if (!(await keepAsker(untilRegionsKnown()))) return showErrorToast(Strings.something_went_wrong)
    if (isInsideRegion(places, services)) return goOnline(services)
    showOutOfRegion()
    // The driver may have moved by his next press, so his position is read anew then.
    driverLocation.current = undefined
  }

  async function startUpdatingLocation(services?: DriverService[]): Promise<void> {
    const endWait = services && ProgressDialog.show()
    // Only a press starts the search for a precise position. A refresh in the background is
    // content with the latest one.
    const isToSearch = services && !isPreciseAllowed()
    const forAsker = rememberAsker()
    const sayWhy = () => forAsker(() => ProgressDialog.show({ message: Strings.GettingLocation }))
    const slow = isToSearch ? setTimeout(sayWhy, SHORT_SEARCH) : undefined
    try {
      const position = await keepAsker(isToSearch ? findPreciseLocation() : getLatestLocation())
      // An unreliable position is stored as undefined, so it is never held against a region.
      driverLocation.current = position && isReliable(position) ? surePlaces(position) : undefined
      if (!position) return showWayToPrecise()
    } catch (error) {
      console.log('No position for the offline home', error)
      if (services) showErrorToast(Strings.msgNoLocationFound)
      return
    } finally {
      // Runs after success, failure and the early returns alike. A timer left running would
      // announce the search after its end.
      clearTimeout(slow)
      endWait?.()
    }
    if (services) onlineAPI(services)
  }

  /** With `services` the driver goes online as soon as his position is known. */
  function checkLocationPermission(services?: DriverService[]) {
    LocationPermissionHelper.askForLocationPermission(() => {
      // Both start together, so a running trip is found without waiting for the position.
      startUpdatingLocation(services)
      getActiveRide(turns)
    }).catch(error => RemoteLogger.e('Location Permission', { errorMsg: String(error) }))
  }

  return { driverLocation, startUpdatingLocation, onlineAPI, checkLocationPermission }
}
