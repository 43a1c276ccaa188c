import type { Id } from '#/base/ids'
import { store } from '#/core/store/store'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import type { Page, Paged } from '#/net/clients/jobRows'
import { type PageSource, pageOf } from '#/ui/lists/usePagedList'

type AskJobs<Reply> = (
  params: Page & { driver_id: Id; vehicle_type_id?: Id },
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
