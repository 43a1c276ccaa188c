import { NavigationService } from '#/app/core/navigation/NavigationService'
import type { TripRecord } from '#/app/core/records/taxi'
import type { Id } from '#/base/ids'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { passengerOf } from './contact'

/** The reason's id, or what the driver wrote himself. */
export type OnCancel = (reason: Id, isOwnWords?: boolean) => void

function nameOf(trip: TripRecord): string {
  const { first_name = '', last_name = '' } = trip.user ?? {}
  return passengerOf(trip).first_name || `${first_name} ${last_name}`
}

/** Makes sure that the driver means it, then has him choose a reason. */
export function askToCancel(trip: TripRecord, onCancel: OnCancel): void {
  confirm({
    title: Strings.canceltripbtntitle,
    message: Strings.formatString(Strings.Areyoucanceltrip, nameOf(trip)),
    cancelable: true,
    atBottom: true,
    yes: Strings.btnYESCANCEL,
    no: Strings.no.toUpperCase(),
    onYes: () =>
      NavigationService.push('CancelTrip', {
        tripStatus: Number(trip.trip_status),
        showOtherReason: true,
        onCancel,
      }),
  })
}
