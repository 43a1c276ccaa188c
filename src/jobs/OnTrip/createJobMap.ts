import type { LocationFix } from '#/base/geo'
import { note, notesOf } from '#/core/store/jobNotes'
import { meterOf } from '#/live/inHand/roads'
import { phoneTime } from '#/platform/phoneClock'
import { createWay } from './createWay'
import type { JobService, RunningJob } from './JobService'
import type { JobScreen } from './jobState'

/** Keeps the map of a running job up to date: the driver's road, its distance and its time. */
export function createJobMap<Job extends RunningJob>(
  service: JobService<Job>,
  { read, write }: JobScreen<Job>,
) {
  const isMeasured = () => !!service.isMeasured?.(read().trip)
  const way = createWay(
    service.route,
    found => write(isMeasured() ? { path: found.path } : found),
    () => service.mapPadding?.(),
  )

  function measure(): void {
    if (!isMeasured()) return
    const job = { type: service.type, id: read().trip.id }
    if (notesOf(job).startTimeStamp) write(meterOf(job))
    else note(job, { startTimeStamp: phoneTime() })
  }

  return {
    attach: way.attach,

    /** To be called when the driver has moved, and when the job has a new status. */
    update(fix?: LocationFix): void {
      way.lead(service.nextStop(read().trip), fix)
      measure()
    },
  }
}
