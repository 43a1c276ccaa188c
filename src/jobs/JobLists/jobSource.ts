import { type Id, isSameId } from '#/base/ids'
import { within } from '#/base/within'
import type { Service } from '#/config/codes/services'
import type { JobRecord } from '#/core/records/job'
import { isSameJob, keyOf } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { waitingTrips } from '#/live/inHand/heldJobs'
import { followWords } from '#/live/inHand/lastWord'
import { askStanding, statusIn, type Told } from '#/live/inHand/standing'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import type { Page as Asked, Paged } from '#/net/clients/jobRows'
import { type Page, type PageSource, pageOf } from '#/ui/lists/usePagedList'

type AskJobs<Reply> = (
  params: Asked & { driver_id: Id; vehicle_type_id?: Id },
  onSuccess: (reply: Reply | undefined) => void,
  onError: () => void,
) => void

export const signedInDriver = (): Id => store.getState().session.user?.id ?? ''

/** Returns a function that finds the vehicle type which the driver uses for a service. */
export const typeFor = (service: number) => () => DriverProfileApi.getAssignedVehicleTypeId(service)

/** Asks the server for a list of jobs, page by page. `findType` is for a list that depends on the vehicle type. */
export const jobSource = <Reply extends Paged, Job extends { id?: Id }>(
  ask: AskJobs<Reply>,
  jobsOf: (reply: Reply) => readonly Job[] | undefined,
  { findType }: { findType?: () => Promise<Id | undefined> } = {},
): PageSource<Job> => ({
  async ask({ start, limit }, onPage, onError) {
    let isTypeLost = false
    const vehicle_type_id = await findType?.().catch(() => {
      isTypeLost = true
    })
    ask(
      { driver_id: signedInDriver(), start, limit, ...(vehicle_type_id ? { vehicle_type_id } : {}) },
      reply => {
        const jobs = reply && jobsOf(reply)
        // Without the vehicle type an empty answer proves nothing: there may be jobs for that type.
        if (isTypeLost && !jobs?.length) onError()
        else onPage(pageOf(jobs, reply?.is_last))
      },
      onError,
    )
  },
  idOf: ({ id }) => id,
})

/** Milliseconds for which a list waits for the records of the jobs at its top. What comes later is filled in. */
const LONGEST_LOOK = 3000

/** Set on the jobs at the top of a list: whether their record has not come yet, and their row has only what the phone knows. */
type OwnRow<Row> = Row & { isUnread?: boolean }

/** The server's last word on a job, and how the job stood on the phone when it was asked. */
type Answer = Told & { question: number; statusThen: number | undefined }

/**
 * The same list of the driver's own jobs, with these at its top. The server lists only bookings there, so it leaves out
 * what he has begun, and what waits for another job. However late their records come or not, no row waits for another one,
 * and none loses what it has shown: a driver who cannot tell his loads apart goes to the wrong door.
 */
export function withJobs<Row extends { id?: Id }>(
  source: PageSource<Row>,
  jobs: () => readonly CurrentTrip[],
  rowOf: (job: CurrentTrip & { id: Id }, record: JobRecord | undefined) => Row,
): PageSource<OwnRow<Row>> {
  const answers = new Map<string, Answer>()
  let questions = 0
  // The driver may get the job again, and its row must not wait for a new answer then.
  followWords((job, word) => void (word === 'gone' && answers.delete(keyOf(job))))

  async function look(job: CurrentTrip): Promise<void> {
    const question = ++questions
    const told = await askStanding(job)
    const last = answers.get(keyOf(job))
    const isInHand = jobs().some(each => isSameJob(each, job))
    if (told && isInHand && (!last || last.question < question))
      answers.set(keyOf(job), { ...told, question, statusThen: job.status })
  }
  function ownRow({ id, ...job }: CurrentTrip): OwnRow<Row>[] {
    const { standing = 'his', record, statusThen } = answers.get(keyOf({ id, ...job })) ?? {}
    if (id === undefined || standing !== 'his') return []
    // If the driver has taken a step since, the phone knows better.
    const status = (record && statusThen === job.status && statusIn(job, record)) || job.status
    return [{ ...rowOf({ ...job, id, status }, record), isUnread: !record }]
  }
  const missingIn = (rows: readonly Row[]) =>
    jobs().filter(job => !rows.some(({ id }) => isSameId(id, job.id)))
  function withOwn(rows: readonly OwnRow<Row>[]): OwnRow<Row>[] {
    const listed = rows.filter(({ isUnread }) => isUnread === undefined)
    return [...missingIn(listed).flatMap(ownRow), ...listed]
  }

  return {
    ...source,
    ask(request, onPage, onError, changeRows) {
      async function addTo({ rows, isLast }: Page<Row>): Promise<void> {
        let isShown = false
        const looks = missingIn(rows).map(async job => {
          await look(job)
          if (isShown) changeRows(withOwn)
        })
        await within(LONGEST_LOOK, Promise.all(looks))
        isShown = true
        onPage({ rows: withOwn(rows), isLast })
      }
      source.ask(request, page => (request.start === 0 ? addTo(page) : onPage(page)), onError, changeRows)
    },
  }
}

/** The driver's jobs of this service that follow the running one. */
export const waitingOf = (service: Service) => () => waitingTrips().filter(({ type }) => type === service)
