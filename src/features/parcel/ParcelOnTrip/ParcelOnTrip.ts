import { A_MOMENT, within } from '#/base/within'
import {
  PARCEL_STATUS_REPLACE,
  PARCEL_STATUS_RETURN,
  STATUS_COMPLETED,
  STATUS_IN_PROGRESS,
} from '#/config/codes/Constants'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { DeliveryParty } from '#/core/records/delivery'
import type { ParcelRecord } from '#/core/records/parcel'
import { parcelService } from '#/features/parcel/parcelService'
import { createDeliveryControl } from '#/jobs/Delivery/createDeliveryControl'
import { isPaidInCash } from '#/jobs/Delivery/deliveryJob'
import { onTripScreen } from '#/jobs/OnTrip/onTripScreen'
import { toNumber } from '#/live/fare/fareParts'
import { knowsTolls, settleTolls, sumOfTolls } from '#/live/fare/tolls'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ParcelOnTripView } from './ParcelOnTripView'

/** Resolves when the driver presses the button. If the reminder closes in any other way, the promise never resolves. */
const showReminderToCollectCash = (cash: number) =>
  new Promise<void>(resolve => {
    BottomAlertDialog.show({
      title: Strings.Collect_Cash,
      message: Strings.formatString(Strings.parcel_collect_cash_msg, formatAmount(cash)),
      cancelable: true,
      positiveButton: {
        title: Strings.procced_to_confirm,
        onPress() {
          BottomAlertDialog.hide()
          resolve()
        },
      },
    })
  })

const pays = (party: DeliveryParty | undefined) => Number(party?.collect_payment) === 1

/**
 * The cash that the driver has to collect at a step, if any. Tolls are due at the end, because they come up on the way,
 * even if the sender has paid the fare. A driver who has just typed the fare of his meter is not reminded of the
 * estimate.
 */
function cashAt(status: number, job: ParcelRecord, isMetered: boolean): number | undefined {
  const { id, est_fare, sender_info, recipient_info } = job
  if (!isPaidInCash(job)) return undefined
  if (status === STATUS_IN_PROGRESS) return pays(sender_info) ? toNumber(est_fare) : undefined
  if (status !== STATUS_COMPLETED) return undefined
  const tolls = sumOfTolls({ type: parcelService.type, id })
  if (pays(recipient_info)) return isMetered ? undefined : toNumber(est_fare) + tolls
  return pays(sender_info) && tolls > 0 ? tolls : undefined
}

/**
 * Notes in the job that the parcel is being returned or replaced. The status shows a replacement only until the new
 * parcel is picked up, but the end of the job has to report it.
 */
function noteWayBack(job: ParcelRecord): ParcelRecord {
  const parcel_returned = Number(job.parcel_status) === PARCEL_STATUS_RETURN
  const parcel_replaced = Number(job.parcel_status) === PARCEL_STATUS_REPLACE
  return parcel_returned || parcel_replaced ? { ...job, parcel_returned, parcel_replaced } : job
}

const createParcelControl = (params: RouteParams['ParcelOnTrip']) =>
  createDeliveryControl<ParcelRecord>(parcelService, params?.trip, {
    proof: { kind: 'parcel' },
    adapt: noteWayBack,
    async beforeProof(status, { job, isMetered }) {
      const name = { type: parcelService.type, id: job.id }
      const mayOweTolls = status === STATUS_COMPLETED && isPaidInCash(job)
      if (mayOweTolls && !knowsTolls(name)) await within(A_MOMENT, settleTolls(name))
      const cash = cashAt(status, job, isMetered)
      if (cash !== undefined) await showReminderToCollectCash(cash)
    },
  })

/** A parcel from the driver's acceptance to its delivery or its return. */
export const ParcelOnTrip = onTripScreen(createParcelControl, ParcelOnTripView)
