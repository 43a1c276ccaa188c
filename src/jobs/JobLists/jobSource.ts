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

/** Finds the vehicle type with which the driver works a service. */
export const typeFor = (service: number) => () => DriverProfileApi.getAssignedVehicleTypeId(service)

/** Where a list of jobs comes from. `findType` is for a list that goes by the driver's vehicle type. */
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
        // There may be some for a type that nobody could tell.
        if (isTypeLost && !jobs?.length) onError()
        else onPage(pageOf(jobs, reply?.is_last))
      },
      onError,
    )
  },
  idOf: ({ id }) => id,
})
