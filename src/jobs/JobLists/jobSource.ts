import { type Id, isSameId } from '#/base/ids'
import { within } from '#/base/within'
import type { Service } from '#/config/codes/services'
import type { JobRecord } from '#/core/records/job'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { waitingTrips } from '#/live/inHand/heldJobs'
import { askStanding } from '#/live/inHand/standing'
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

/** Milliseconds for which the rows of a list wait for one record. */
const LONGEST_LOOK = 3000

/** `isUnread` is set if the job's record did not come, and its row has only what the phone knows. */
type OwnRow<Row> = Row & { isUnread?: boolean }

/**
 * The same list of the driver's own jobs, with these at its top. The server lists only bookings there, so it leaves out
 * what he has begun, and what waits for another job. A record that does not come must not hide the other jobs.
 */
export function withJobs<Row extends { id?: Id }>(
  source: PageSource<Row>,
  jobs: () => readonly CurrentTrip[],
  rowOf: (job: CurrentTrip & { id: Id }, record: JobRecord | undefined) => Row,
): PageSource<OwnRow<Row>> {
  async function ask({ id, ...job }: CurrentTrip): Promise<OwnRow<Row>[]> {
    const told = await within(LONGEST_LOOK, askStanding({ id, ...job }))
    if (id === undefined || (told && told.standing !== 'his')) return []
    return [{ ...rowOf({ id, ...job }, told?.record), isUnread: !told?.record }]
  }
  async function addTo({ rows, isLast }: Page<Row>): Promise<Page<OwnRow<Row>>> {
    const missing = jobs().filter(job => !rows.some(({ id }) => isSameId(id, job.id)))
    return { rows: [...(await Promise.all(missing.map(ask))).flat(), ...rows], isLast }
  }
  return {
    ...source,
    ask: (request, onPage, onError) =>
      source.ask(
        request,
        page => (request.start === 0 ? addTo(page).then(onPage, onError) : onPage(page)),
        onError,
      ),
  }
}

/** The driver's jobs of this service that follow the running one. */
export const waitingOf = (service: Service) => () => waitingTrips().filter(({ type }) => type === service)
