import { type RefObject, useReducer, useRef } from 'react'
import type { Coordinates } from '#/base/geo'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { setSessionField, store } from '#/core/store/store'
import { workInHand } from '#/live/inHand/heldJobs'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { useTurns } from '#/ui/turns'
import { checkService } from './checkService'
import { type OfferedService, toOfferedServices } from './OfferedService'
import { emptyList, isElsewhere, serviceList } from './serviceList'

/** Loads the driver's services, and checks each one that he chooses. */
export function useServices(
  driverLocation: RefObject<readonly Coordinates[] | undefined>,
  locate: () => Promise<void>,
) {
  const [list, dispatch] = useReducer(serviceList, emptyList)
  const version = useRef(0)
  const turns = useTurns()

  async function check(code: number, index: number): Promise<void> {
    const checked = { type: 'checked', index, version: version.current } as const
    dispatch({ type: 'checking', index })
    // The driver may have come into the area since his position was read.
    if (list.isOutOfArea || list.services.some(isElsewhere)) await locate()
    dispatch({ ...checked, ...(await checkService(code, () => driverLocation.current)) })
  }

  function show(services: OfferedService[]): void {
    store.dispatch(setSessionField('activeServices', services))
    version.current++
    dispatch({ type: 'loaded', services, version: version.current })
    // The services of the driver's work in hand are chosen for him. If he has none, the first service is.
    const inHand = new Set(workInHand().map(({ type }) => type))
    const isFirst = (service: OfferedService) =>
      inHand.size > 0 ? inHand.has(service.service_type_id) : service === services[0]
    for (const [index, service] of services.entries())
      if (EditionConfig.checkAllServiceForOnline || isFirst(service)) check(service.service_type_id, index)
  }

  function getDashboardAPI(): void {
    const { id } = store.getState().session.user ?? {}
    // Without an id the driver is just signing out.
    if (!id) return
    const turn = turns.next(getDashboardAPI)
    const fail = () => turn.hasFailed() && dispatch({ type: 'not loaded' })
    dispatch({ type: 'loading' })
    DriverHomeApi.getDashboardAPI(
      id,
      reply => {
        const { company_config } = store.getState().session
        if (reply?.service_type_list) show(toOfferedServices(reply.service_type_list, company_config))
        else fail()
      },
      fail,
    )
  }

  return {
    list,
    getDashboardAPI,

    onRefresh(): void {
      dispatch({ type: 'refreshing' })
      getDashboardAPI()
    },

    /** Called when the driver comes back from the screen on which he solved the problem. */
    onMended(): void {
      dispatch({ type: 'mended' })
      getDashboardAPI()
    },

    /**
     * A tap on a service has it checked, and chooses it even if the check finds errors. If it was chosen already, the
     * tap drops it.
     */
    checkForError(code: number, index: number, wasSelected: boolean): void {
      if (wasSelected) dispatch({ type: 'dropped', index })
      else check(code, index)
    },
  }
}
