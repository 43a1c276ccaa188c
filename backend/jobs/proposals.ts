import type { DeskAction } from '../core/DeskAction.ts'
import { refusal, success } from '../core/http.ts'
import { sendPush } from '../core/push.ts'
import type { JobAnswer } from './answers.ts'
import type { Service } from './Job.ts'
import { isOf, jobsIn, stageOf } from './Job.ts'
import { jobNamed, LAST } from './jobActions.ts'
import { tell } from './offers.ts'

/** Something in a booking that the driver can propose to change, and the events by which he gets the rider's answer. */
type Kind = { detail: 'vehicleType' | 'luggage'; param: string; agreed: string; declined: string }

/** The details of a job whose booking can be changed once the driver has arrived. */
export type Changeable = { estimate: number; change?: { kind: Kind; value: number; estimate: number } }

/** Notes what the driver proposes. The rider's answer is given at the desk. */
export const proposing =
  (kind: Kind): JobAnswer<Changeable> =>
  (job, params) => {
    if (stageOf(job) !== 'arrived') return refusal('You have not arrived')
    job.details.change = { kind, value: Number(params[kind.param]), estimate: Number(params.est_fare) }
    return success(job.service.naming(job))
  }

export const agreeAction = <Details extends Changeable>(
  name: string,
  service: Service<Details>,
): DeskAction => ({
  name,
  label: 'Answer what the driver proposes',
  fields: () => ({ trip: LAST, agree: 'Y' }),
  hindrance: world =>
    jobsIn(world).some(job => isOf(service, job) && job.details.change) ? undefined : 'Nothing is proposed',
  run(world, { trip, agree }) {
    const job = jobNamed(world, trip, service)
    const { change } = job.details
    if (!change) throw new Error('The driver has proposed nothing')
    const { kind, value, estimate } = change
    job.details.change = undefined
    if (agree !== 'Y') return tell(world, job, kind.declined)
    Object.assign(job.details, { [kind.detail]: value, estimate })
    return sendPush(world, {
      type: kind.agreed,
      title: 'The rider agrees',
      message: `His trip costs ${estimate} now`,
      data: JSON.stringify(service.naming(job)),
    })
  },
})
