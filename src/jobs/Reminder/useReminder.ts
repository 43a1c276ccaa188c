import { useLayoutEffect, useMemo, useState, useSyncExternalStore } from 'react'
import { AppState } from 'react-native'
import type { Numeric } from '#/config/codes/TripPricing'
import type { RequestedPlace } from '#/core/records/job'
import { store } from '#/core/store/store'
import { isDisplayed } from '#/jobs/RequestPopup/isDisplayed'
import type { PopupRoute } from '#/jobs/RequestPopup/popupRoute'
import { usePickupDistance } from '#/jobs/RequestPopup/usePickupDistance'
import { usePopup } from '#/jobs/RequestPopup/usePopup'
import { useTimeToAnswer } from '#/jobs/RequestPopup/useTimeToAnswer'
import { phoneTime } from '#/platform/phoneClock'
import { createReminderControl, type RemindedJob } from './createReminderControl'

/** What the company lets the driver see of the job. */
export function useReminderFlags() {
  const [config] = useState(() => store.getState().session.company_config?.request_config)
  return {
    showVehicle: isDisplayed(config?.display_req_vehicle_type),
    showPrice: isDisplayed(config?.display_estimated_amount),
  }
}

const followPhone = (onChange: () => void) => {
  const subscription = AppState.addEventListener('change', onChange)
  return () => subscription.remove()
}

type Props = Omit<RemindedJob, 'isNotice'> & {
  body: { request_time_out?: Numeric; confirmation?: unknown }
  pickup: RequestedPlace | undefined
}

/** Reminds the driver of a booked job. If the server wants an answer, he confirms it in time or gives it back. */
export function useReminder(route: PopupRoute, { body, pickup, ...job }: Props) {
  const isNotice = body.confirmation !== 'Y'
  const reminded = { ...job, isNotice }
  const [{ screen, ...control }] = useState(() => createReminderControl(route, reminded))
  const { answer } = useSyncExternalStore(screen.subscribe, screen.read)
  const { isInFront, question } = usePopup(control)
  const isAwake = useSyncExternalStore(followPhone, () => AppState.currentState === 'active')
  const isSeen = isInFront && isAwake
  // The driver's time to answer begins when he sees the reminder, and begins anew when he comes back to it.
  const arrival = useMemo(() => (isSeen ? phoneTime() : 0), [isSeen])
  const countdown = useTimeToAnswer({
    arrival,
    timeOut: body.request_time_out,
    isRunning: !isNotice && !answer && isSeen,
    onZero: control.onTimeUp,
  })
  useLayoutEffect(() => control.update(reminded))
  return {
    ...control,
    ...countdown,
    ...usePickupDistance(pickup),
    booking: { id: job.jobId, type: job.tripType, isDue: true },
    isAssigned: isNotice,
    answer,
    question,
    pickup,
  }
}

export type Reminder = ReturnType<typeof useReminder>
