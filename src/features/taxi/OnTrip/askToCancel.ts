import { NavigationService } from '#/app/NavigationService'
import type { Id } from '#/app/store/SessionRecord'
import type { TripRecord } from '#/app/store/TripSlice'
import { Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/BottomAlertDialog'
import { passengerOf } from './contact'

/** The reason's id, or what the driver wrote himself. */
export type OnCancel = (reason: Id, isOwnWords?: boolean) => void

function nameOf(trip: TripRecord): string {
  const { first_name = '', last_name = '' } = trip.user ?? {}
  return passengerOf(trip).first_name || `${first_name} ${last_name}`
}

/** Makes sure that the driver means it, then has him choose a reason. */
export function askToCancel(trip: TripRecord, onCancel: OnCancel): void {
  BottomAlertDialog.show({
    title: Strings.canceltripbtntitle,
    message: Strings.formatString(Strings.Areyoucanceltrip, nameOf(trip)),
    cancelable: true,
    positiveButton: {
      title: Strings.btnYESCANCEL,
      onPress() {
        BottomAlertDialog.hide()
        NavigationService.push('CancelTrip', {
          tripStatus: Number(trip.trip_status),
          showOtherReason: true,
          onCancel,
        })
      },
    },
    negativeButton: { title: Strings.no.toUpperCase(), onPress: () => BottomAlertDialog.hide() },
  })
}
