import { serviceOf } from '#/config/codes/services'
import { setSessionField, store } from '#/core/store/store'
import { workInHand } from '#/live/inHand/heldJobs'
import { clearQueue } from '#/live/location/queue'
import { DriverVehicleApi } from '#/net/clients/DriverVehicleApi'

/** The services of the work in hand are among the chosen ones, whatever a check would say. */
export function chooseServicesInHand(others: readonly number[] = []): void {
  const { HomeArray } = store.getState().session
  const isChosen = (service: number) => HomeArray.some(({ service_type_id }) => service_type_id === service)
  const inHand = new Set(
    [...others, ...workInHand().map(({ type }) => type)].flatMap(type => serviceOf(type) ?? []),
  )
  const missing = [...inHand].filter(service => !isChosen(service))
  if (missing.length === 0) return
  const added = missing.map(service_type_id => ({ service_type_id }))
  store.dispatch(setSessionField('HomeArray', [...HomeArray, ...added]))
}

/** He has accepted a job after all, or was taken offline as he did. */
export function goOnlineIfAtWork(): void {
  if (!store.getState().session.isOnline && workInHand().length > 0) goOnlineForWork()
}

/**
 * Should the server refuse to have him online, he can still finish what he has begun, and goes offline then. What got no
 * answer is said again: until the server knows, it offers him nothing.
 */
function tellServer(): void {
  const { user, HomeArray } = store.getState().session
  const noteAnswer = (isLost: boolean) => store.dispatch(setSessionField('isToTellOnline', isLost))
  DriverVehicleApi.makeDriverOnlineOffline(
    {
      status: 1,
      driver_id: user?.id,
      service_type_id: HomeArray.map(({ service_type_id }) => service_type_id).join(','),
    },
    () => noteAnswer(false),
    errorCode => {
      noteAnswer(errorCode === undefined)
      if (errorCode !== undefined) store.dispatch(setSessionField('isToGoOffline', true))
    },
  )
}

/** The server may be within reach again, which has not answered yet that he is online. */
export function repeatOnline(): void {
  const { isOnline, isToTellOnline } = store.getState().session
  if (isOnline && isToTellOnline) tellServer()
}

/** Whoever has work in hand is online. */
export function goOnlineForWork(services: readonly number[] = []): void {
  store.dispatch(setSessionField('isOnline', true))
  store.dispatch(setSessionField('hasLeftWork', false))
  clearQueue()
  chooseServicesInHand(services)
  tellServer()
}
