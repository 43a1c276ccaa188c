import { NavigationOptions } from '#/actions/NavigationOptions'
import { openNavigation } from '#/actions/navigationApps'
import { STATUS_COMPLETED } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { confirm } from '#/ui/dialogs/confirm'
import { keepAsker } from '#/ui/dialogs/createLayer'
import { type Stop, stopsAhead } from './createRoad'
import type { StepFields } from './JobService'

/** Makes sure that the driver means to cancel, then has him choose a reason. */
export function askToCancel(
  question: { title: string; message: string },
  reasons: RouteParams['CancelTrip'],
): void {
  confirm({
    ...question,
    cancelable: true,
    atBottom: true,
    yes: Strings.btnYESCANCEL,
    no: Strings.no.toUpperCase(),
    onYes: () => NavigationService.push('CancelTrip', reasons),
  })
}

/** For `beforeStep`. Asks where the edition wants it, for a trip that was ended by mistake cannot be taken up again. */
export async function confirmEnd(
  status: number,
  { isMetered }: { isMetered: boolean },
): Promise<StepFields | undefined> {
  if (status !== STATUS_COMPLETED || isMetered || !EditionConfig.endTripConfirmation) return {}
  return new Promise(resolve => {
    confirm({ title: Strings.EndTrip, message: Strings.EndTripConfirmMsg, onYes: () => resolve({}) })
  })
}

/** Offers the navigation apps of the phone, where there are any. */
export async function openNavigationOptions({ latitude, longitude, ...stop }: Stop): Promise<void> {
  if (!Number(latitude) || !Number(longitude)) return
  const wayPoints = stopsAhead(stop.wayPoints)
  if (!(await keepAsker(openNavigation(latitude, longitude, wayPoints)))) return
  const extraView = <NavigationOptions lat={latitude} lng={longitude} wayPoints={wayPoints} />
  BottomAlertDialog.show({ cancelable: true, extraView })
}
