import { STATUS_ARRIVED } from '#/config/codes/Constants'
import type { DeliveryRecord } from '#/core/records/delivery'
import { isAtHandover, LONGEST_TIME_OUT } from '#/core/store/jobNotes'
import { forgetProof } from '#/core/store/keptProof'
import { createJobControl, type JobControl } from '#/jobs/OnTrip/createJobControl'
import { type JobHooks, type JobService, type StepFields, withStatus } from '#/jobs/OnTrip/JobService'
import { firstJobState } from '#/jobs/OnTrip/jobState'
import { closeProof, type ProofRules, takeProof } from '#/jobs/Proof/takeProof'
import { takeNextTrip } from '#/live/inHand/heldJobs'
import { createScreenState } from '#/ui/createScreenState'

type Own<Job extends DeliveryRecord> = Pick<JobHooks<Job>, 'adapt'> & {
  proof: ProofRules
  /** Runs before the driver is asked for the proof. */
  beforeProof?(status: number, known: { job: Job; isMetered: boolean }): Promise<void>
}

/** The control of a delivery. At each step except the arrival, the driver has to give a proof. */
export function createDeliveryControl<Job extends DeliveryRecord>(
  service: JobService<Job>,
  given: Partial<Job> | undefined,
  { proof, beforeProof, adapt }: Own<Job>,
) {
  const placeholder: DeliveryRecord = withStatus(service, { id: '' }, -1)
  const screen = createScreenState(firstJobState(placeholder as Job))

  /** Ends the wait for a handover that the driver had begun before a reload, and has not gone on with. */
  let timer: ReturnType<typeof setTimeout> | undefined

  const nameOf = ({ id }: JobControl) => ({ type: service.type, id })
  const control: JobControl = createJobControl(service, screen, given, {
    adapt,

    async beforeStep(status, known): Promise<StepFields | undefined> {
      if (status === STATUS_ARRIVED) return {}
      await beforeProof?.(status, known)
      const { isRunning, isHis } = control
      const { job, onConfirmed } = known
      return takeProof({ ...proof, name: nameOf(control), job, status, isRunning, isHis, onConfirmed })
    },

    onApplied(_job, cause) {
      if (cause === 'step') forgetProof(nameOf(control))
      if (cause === 'open' && isAtHandover(nameOf(control)))
        timer = setTimeout(takeNextTrip, LONGEST_TIME_OUT)
    },

    onStop() {
      clearTimeout(timer)
      closeProof()
    },
  })
  return { screen, control }
}
