import type { Coordinates } from '#/base/geo'
import { within } from '#/base/within'
import {
  STATUS_ARRIVED,
  STATUS_COMPLETED,
  STATUS_DRIVER_CANCCELED,
  STATUS_IN_PROGRESS,
} from '#/config/codes/Constants'
import { store } from '#/core/store/store'
import type { MeasuredEnd } from '#/core/store/TripSlice'
import { settleTolls, tollsInDoubt } from '#/live/fare/tolls'
import { giveBack } from '#/live/inHand/parting'
import { pathOf } from '#/live/inHand/roads'
import { statusIn } from '#/live/inHand/standing'
import { goOnByHand } from '#/live/location/jobChecks'
import { refuseStart, startPath } from '#/live/location/recordTripPath'
import { Strings } from '#/strings/Strings'
import { showErrorToast, showFailureToast } from '#/ui/dialogs/toasts'
import { createEndAddress } from './createEndAddress'
import type { JobPhase } from './createJobPhase'
import type { JobReading } from './createJobReading'
import { isAmong, type OpenJob, type RunningJob, type StepFields } from './JobService'
import type { CancelReason } from './jobDialogs'
import { addressOf, forgetEnd, keepEnd, measureEnd, noteEndAskedFor } from './jobEnd'

/** Milliseconds for which the end of a job waits for tolls that the server may not have. */
const LONGEST_WAIT_FOR_TOLLS = 5000

/** What the driver does with a running job: he takes it from status to status, ends it, or cancels it. */
export function createJobSteps<Job extends RunningJob>(
  { name, service, screen, hooks }: OpenJob<Job>,
  phase: JobPhase<Job>,
  reading: JobReading<Job>,
) {
  const { id } = name
  const { endingCodes } = service
  const { read, write } = screen
  const address = createEndAddress(() => service.nextStop(read().trip))

  const driverId = () => read().trip.driver_id || (store.getState().session.user?.id ?? '')
  /**
   * The driver has pressed that the customer is on board, and no answer came. If the server refuses a later press, the
   * road that was recorded since the first one stays.
   */
  let isAboardUnheard = false
  const isAtPickup = () => statusIn(service, read().trip) === STATUS_ARRIVED
  const mayStep = () => phase.isRunning() && !read().showProgress

  function stepTo(status: number, fields: StepFields | CancelReason) {
    const job = read().trip
    const usual = { _path: id ?? '', driver_id: driverId(), user_id: job.user_id || undefined }
    return { job, status, fields: { ...usual, ...fields } }
  }

  function onStepFailed(status: number, errorCode: number | undefined): void {
    if (isAmong(endingCodes.step(status), errorCode)) phase.drop()
    // The server may have taken the step although its reply was lost. It may also refuse the step because of something
    // that the phone has not heard, such as that another driver has the job by now.
    else reading.read()
  }

  function sendStep(status: number, fields: StepFields): void {
    write({ showProgress: true })
    const stayBehind = goOnByHand(name)
    const giveUp = service.step(
      stepTo(status, fields),
      () => {
        write({ showProgress: false })
        if (phase.isHis()) reading.moveTo(status)
      },
      (_message, errorCode, isUnderMaintenance) => {
        stayBehind()
        const isRefused = errorCode !== undefined && !isUnderMaintenance
        if (status === STATUS_IN_PROGRESS && !isRefused) isAboardUnheard = true
        // Only at the pickup: when a parcel is replaced, its road began long ago.
        if (isRefused && !isAboardUnheard && isAtPickup()) refuseStart(name)
        write({ showProgress: false })
        onStepFailed(status, errorCode)
      },
    )
    reading.expect(status, giveUp)
  }

  /** Where the driver presses the button, and how far he has driven until then. */
  async function notePress() {
    const end = await measureEnd(name, service.nextStop(read().trip))
    if (end && !end.address) address.prepare(end.place)
    return end
  }

  async function keepPress(press: ReturnType<typeof notePress>) {
    const end = await press
    if (end && (phase.isHis() || phase.isEnding())) keepEnd(name, end)
    return end
  }

  /** What the server needs to close the job. */
  const describe = (end: MeasuredEnd, dropoff_location: string) => ({
    driver_id: driverId(),
    distance: end.distance.toFixed(2),
    dropoff_location,
    dropoff_latitude: end.place.latitude,
    dropoff_longitude: end.place.longitude,
    currency: store.getState().session.company?.company_currency,
  })

  async function sendEnd(press: ReturnType<typeof notePress>, extra: StepFields, meterFare?: string) {
    phase.beginEnd()
    const end = await press
    // There may have been no network when the driver pressed the button, so that nobody could be asked for the address.
    const place = end && (await addressOf(end, address))
    // The customer does not pay what is booked after the end.
    if (tollsInDoubt(name) > 0) await within(LONGEST_WAIT_FOR_TOLLS, settleTolls(name))
    // The job was cancelled while its address was looked up.
    if (!phase.isEnding() || id === undefined) return
    if (!end || place === undefined || (service.needsAddress && !place)) {
      phase.resume()
      return showErrorToast(Strings.msgNoLocationFound)
    }
    noteEndAskedFor(name, end, place)
    const job = read().trip
    const giveUp = service.end(
      {
        // A notice may have named the job by a text, but the server may insist on its own form.
        id: job.id ?? id,
        job,
        fields: { ...describe(end, place), ...extra },
        meterFare,
        waited: end.waited,
      },
      () => {
        if (phase.isEnding()) phase.complete(read().trip)
      },
      errorCode => {
        if (!phase.isEnding()) return
        if (errorCode !== undefined) forgetEnd(name)
        phase.resume()
        // The server may have ended the job although its reply was lost.
        reading.read({ isOver: isAmong(endingCodes.end, errorCode) })
      },
    )
    reading.expect(STATUS_COMPLETED, giveUp)
  }

  return {
    driverId,
    mayStep,

    /** To be called with each position. Near the destination the phone asks for the address of the end. */
    approach(here: Coordinates): void {
      // Until the server has confirmed that the driver has left the pickup, the next stop is still the pickup.
      if (pathOf(name) && !isAtPickup()) address.approach(here)
    },

    /** Takes the job to a status. "Completed" ends it. */
    async take(status: number, meterFare?: string): Promise<void> {
      if (!mayStep()) return
      const job = read().trip
      const isEnd = status === STATUS_COMPLETED
      const atPress = isEnd && service.endsWherePressed ? notePress() : undefined
      let press: ReturnType<typeof notePress> | undefined
      /** From now on the press counts, even if a proof that is sent next does not get through. */
      function confirm(): void {
        if (status === STATUS_IN_PROGRESS) startPath(name)
        // While another job is in front, the way is no longer this one's.
        if (isEnd && (!press || phase.isRunning())) press = keepPress(atPress ?? notePress())
      }
      const known = { job, isMetered: !!meterFare, onConfirmed: confirm }
      const extra = hooks.beforeStep ? await hooks.beforeStep(status, known) : {}
      // Another job may have come while a photo was being sent. What he has handed over is handed over all the same.
      if (!extra || !phase.isHis() || read().showProgress || statusIn(service, read().trip) === status) return
      confirm()
      if (press) sendEnd(press, extra, meterFare)
      else sendStep(status, extra)
    },

    cancel(why: CancelReason): void {
      if (!phase.isRunning()) return
      const status = STATUS_DRIVER_CANCCELED
      giveBack(
        name,
        (...answers) => reading.expect(status, service.step(stepTo(status, why), ...answers, true)),
        (isGone, message = '', errorCode) => {
          if (isGone) return phase.drop()
          onStepFailed(status, errorCode)
          if (phase.isRunning()) showFailureToast(message, errorCode)
        },
      )
    },
  }
}
