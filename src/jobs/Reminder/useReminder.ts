import { useState } from 'react'
import type { Id } from '#/base/ids'
import { STATUS_ACCEPTED } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import type { RequestedPlace } from '#/core/records/job'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { RequestedJob } from '#/jobs/RequestPopup/createRequestControl'
import { isDisplayed } from '#/jobs/RequestPopup/isDisplayed'
import type { PopupRoute } from '#/jobs/RequestPopup/popupRoute'
import { usePickupDistance } from '#/jobs/RequestPopup/usePickupDistance'
import { useRequestPopup } from '#/jobs/RequestPopup/useRequestPopup'
import { holdJob, isBehindAnother } from '#/live/inHand/heldJobs'
import { openJob, openKeptEnd } from '#/live/inHand/returnToWork'
import { DashboardApi } from '#/net/clients/DashboardApi'
import type { tripApi } from '#/net/clients/tripApi'
import { showToast } from '#/ui/dialogs/toasts'

/** What a service says of its reminder. */
type RemindedJob = Pick<
  RequestedJob,
  'jobId' | 'tripType' | 'cancellations' | 'acknowledge' | 'backWhenAssigned' | 'record'
> & {
  body: { driver_id?: Id; request_time_out?: Numeric; confirmation?: unknown }
  pickup: RequestedPlace | undefined
  api: Pick<typeof tripApi, 'acceptScheduleApi' | 'rejectScheduleApi'>
}

/** What the company lets a driver see of a job that he is reminded of. */
export function useReminderFlags() {
  const [config] = useState(() => store.getState().session.company_config?.request_config)
  return {
    showVehicle: isDisplayed(config?.display_req_vehicle_type),
    showPrice: isDisplayed(config?.display_estimated_amount),
  }
}

/** Reminds the driver of a job that he took for later. Where the server asks, he confirms it in time or gives it back. */
export function useReminder(screen: PopupRoute, { body, pickup, api, ...reminded }: RemindedJob) {
  const job = { id: reminded.jobId, status: STATUS_ACCEPTED, type: reminded.tripType }
  const call = { _path: job.id, driver_id: body.driver_id || (store.getState().session.user?.id ?? '') }
  const isNotice = body.confirmation !== 'Y'

  const popup = useRequestPopup(screen, {
    ...reminded,
    timeOut: body.request_time_out,
    isAssigned: isNotice,
    isBooked: true,
    // A notice that is closed leaves the job in the driver's list: only its button takes the job in hand.
    isListed: isNotice,
    goToList() {
      if (isBehindAnother(job)) return
      holdJob(job)
      if (!openKeptEnd()) openJob(job.type, reminded.record?.() ?? { id: job.id })
    },
    showCancellation: showToast,
    accept: (onAccepted, onFailure) => api.acceptScheduleApi(call, onAccepted, onFailure),
    // The job was his before. By confirming it he is on it, or it waits in his list behind another.
    read: () =>
      new Promise(resolve =>
        DashboardApi.checkActiveRide(
          { driver_id: call.driver_id },
          ({ id, type } = {}) => {
            if (!id) resolve({ standing: 'offered' })
            else resolve({ standing: isSameJob({ id, type: Number(type) }, job) ? 'his' : 'done' })
          },
          () => resolve(undefined),
        ),
      ),
    reject: (_how, ...answers) => api.rejectScheduleApi(call, ...answers),
  })

  return { ...popup, ...usePickupDistance(pickup), pickup }
}

export type Reminder = ReturnType<typeof useReminder>
