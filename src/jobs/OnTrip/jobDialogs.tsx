import { offerNavigation } from '#/actions/NavigationOptions'
import { openNavigation } from '#/actions/navigationApps'
import { STATUS_COMPLETED } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { keepAsker } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { JobStep } from '#/net/clients/jobRows'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { type Stop, stopsAhead } from './createRoad'
import type { StepFields } from './JobService'

/** What tells the server why the driver cancels: a reason from the company's list, or his own words. */
export type CancelReason = Pick<JobStep, 'reason_for_cancel' | 'other_cancel'>

/** Makes sure that the driver means to cancel, then has him choose a reason. */
export function askToCancel(
  { showOtherReason, ...question }: { title: string; message: string; showOtherReason: boolean },
  job: Pick<NonNullable<RouteParams['CancelTrip']>, 'tripType' | 'tripStatus'>,
  onCancel: (why: CancelReason) => void,
): void {
  const reasons: RouteParams['CancelTrip'] = {
    ...job,
    showOtherReason,
    onCancel: (reason, isOwnWords) =>
      onCancel(isOwnWords ? { other_cancel: String(reason) } : { reason_for_cancel: reason }),
  }
  confirm({
    ...question,
    cancelable: true,
    atBottom: true,
    yes: Strings.btnYESCANCEL,
    no: Strings.no.toUpperCase(),
    onYes: () => NavigationService.push('CancelTrip', reasons),
  })
}

/**
 * To be used as `beforeStep`. If the edition wants it, asks the driver whether he means to end the trip, because a trip
 * that was ended by mistake cannot be resumed. With a meter he has just typed the fare, so he is not asked again. If he
 * says no, the promise stays open, and he can press the button again.
 */
export async function confirmEnd(
  status: number,
  { isMetered }: { isMetered: boolean },
): Promise<StepFields | undefined> {
  if (status !== STATUS_COMPLETED || isMetered || !EditionConfig.endTripConfirmation) return {}
  return new Promise(resolve => {
    confirm({ title: Strings.EndTrip, message: Strings.EndTripConfirmMsg, onYes: () => resolve({}) })
  })
}

/** Offers the phone's navigation applications, if it has any. */
export async function openNavigationOptions({ latitude, longitude, ...stop }: Stop): Promise<void> {
  if (!Number(latitude) || !Number(longitude)) return
  const wayPoints = stopsAhead(stop.wayPoints)
  // In spite of its name, `openNavigation` opens nothing: it tells whether the phone has a navigation application.
  if (!(await keepAsker(openNavigation(latitude, longitude, wayPoints)))) return
  offerNavigation({ lat: latitude, lng: longitude, wayPoints })
}
