import type { DeskAction } from '../core/DeskAction.ts'
import { refusal } from '../core/http.ts'
import type { JobAnswer } from './answers.ts'
import { acknowledge, endings } from './answers.ts'
import { steer } from './autopilot.ts'
import type { Service } from './Job.ts'
import { isOf, jobsIn, runningJobs, stageOf } from './Job.ts'
import { callOff, jobNamed, LAST } from './jobActions.ts'
import { scheduledJobs } from './lists.ts'
import { tell } from './offers.ts'

/** The driver confirms that he comes to a scheduled job. From now on it counts as his running job. */
export const confirmSchedule: JobAnswer = (job, params, world, request) => {
  const refused = endings[stageOf(job)]
  if (refused) return refused
  if (stageOf(job) === 'offered') return refusal('You have not taken this trip')
  job.isConfirmed = true
  steer(world, job.driver)
  return acknowledge(job, params, world, request)
}

/** The driver gives a scheduled job back, and the company finds another driver for it. */
export const giveScheduleBack: JobAnswer = (job, params, world, request) => {
  if (stageOf(job) === 'accepted') callOff(world, job, 'refused')
  if (stageOf(job) === 'refused') return acknowledge(job, params, world, request)
  return endings[stageOf(job)] ?? refusal('This trip has begun')
}

type Reminder = Pick<DeskAction, 'name' | 'label'> & { event: string }

/** The desk's form that reminds a driver of a job that he has taken for later. */
export const remindAction = <Details>(
  service: Service<Details>,
  { event, ...action }: Reminder,
): DeskAction => ({
  ...action,
  fields: () => ({ trip: LAST, confirmation: 'Y', seconds: 30 }),
  labels: { confirmation: 'he has to confirm', seconds: 'seconds to answer' },
  hindrance: world =>
    scheduledJobs(jobsIn(world), {}).some(job => isOf(service, job)) ? undefined : 'No trip is scheduled',
  async run(world, { trip, confirmation, seconds }) {
    const job = jobNamed(world, trip, service)
    await tell(world, job, event, {
      ...service.requestOf(job),
      trip_id: job.id,
      trip_number: job.id,
      time: Math.floor(job.due / 1000),
      confirmation,
      request_time_out: Number(seconds),
    })
    // If the driver need not confirm, the back end is not told when he sets out. So the autopilot's car sets out at
    // once.
    if (confirmation !== 'Y' && runningJobs(world, job.driver).length === 0) steer(world, job.driver, job)
    return { id: job.id }
  },
})
