import {
  PARCEL_STATUS_REPLACE,
  PARCEL_STATUS_RETURN,
  STATUS_COMPLETED,
  STATUS_IN_PROGRESS,
} from '#/config/codes/Constants'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { ParcelRecord } from '#/core/records/parcel'
import { parcelService } from '#/features/parcel/parcelService'
import { createDeliveryControl } from '#/jobs/Delivery/createDeliveryControl'
import { isPaidInCash } from '#/jobs/Delivery/deliveryJob'
import { onTripScreen } from '#/jobs/OnTrip/onTripScreen'
import { sumOfTolls } from '#/jobs/ViewTolls/tolls'
import { read } from '#/live/fare/fareParts'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ParcelOnTripView } from './ParcelOnTripView'

/** The customer owes the tolls too. Stays pending when the reminder is closed in any other way than by its button. */
const showReminderToCollectCash = ({ id, est_fare }: ParcelRecord) =>
  new Promise<void>(resolve => {
    const cash = read(est_fare) + sumOfTolls({ type: parcelService.type, id })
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

/** Who may have to pay at a step. A driver who has just typed his meter's fare needs no reminder of the estimate. */
function payerAt(status: number, job: ParcelRecord, isMetered: boolean) {
  if (status === STATUS_IN_PROGRESS) return job.sender_info
  return status === STATUS_COMPLETED && !isMetered ? job.recipient_info : undefined
}

/** The status tells of a replacement only until the new parcel is on board, but the end has to report it. */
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
      const pays = Number(payerAt(status, job, isMetered)?.collect_payment) === 1
      if (pays && isPaidInCash(job)) await showReminderToCollectCash(job)
    },
  })

/** A parcel from the driver's acceptance to its delivery or its return. */
export const ParcelOnTrip = onTripScreen(createParcelControl, ParcelOnTripView)
