import { serviceOf } from '#/config/codes/services'
import { setSessionField, store } from '#/core/store/store'
import { workInHand } from '#/live/inHand/heldJobs'
import { forgetQueue } from '#/live/location/queue'
import { DriverVehicleApi } from '#/net/clients/DriverVehicleApi'

/**
 * Adds the services of the driver's work in hand to those that he has chosen, without checking whether he may choose
 * them.
 */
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

/** Brings the driver online again if he has work. He may have been taken offline just as he accepted a job. */
export function goOnlineIfAtWork(): void {
  if (!store.getState().session.isOnline && workInHand().length > 0) goOnlineForWork()
}

/**
 * Tells the server that the driver is online. If the server refuses, he can still finish his work, and goes offline after
 * that. If no answer comes, the server is told again later, because it offers him no jobs until it knows.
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

/** Tells the server again that the driver is online, if it has not answered yet. */
export function repeatOnline(): void {
  const { isOnline, isToTellOnline } = store.getState().session
  if (isOnline && isToTellOnline) tellServer()
}

/** Brings a driver online who has work in hand. */
export function goOnlineForWork(services: readonly number[] = []): void {
  store.dispatch(setSessionField('isOnline', true))
  store.dispatch(setSessionField('hasLeftWork', false))
  forgetQueue()
  chooseServicesInHand(services)
  tellServer()
}
