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

/** Where a list of jobs comes from. `openFor` names the service of a list that goes by the driver's vehicle type. */
export const jobSource = <Reply extends Paged, Job extends { id?: Id }>(
  ask: AskJobs<Reply>,
  jobsOf: (reply: Reply) => readonly Job[] | undefined,
  { openFor }: { openFor?: number } = {},
): PageSource<Job> => ({
  async ask({ start, limit }, onPage, onError) {
    const vehicle_type_id = openFor && (await DriverProfileApi.getAssignedVehicleTypeId(openFor))
    ask(
      { driver_id: signedInDriver(), start, limit, ...(vehicle_type_id ? { vehicle_type_id } : {}) },
      reply => onPage(pageOf(reply && jobsOf(reply), reply?.is_last)),
      onError,
    )
  },
  idOf: ({ id }) => id,
})
