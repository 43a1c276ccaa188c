import dayjs from 'dayjs'
import type { SetDestinationRecord } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { setDestinationApi } from '#/features/home/SetDestination/setDestinationApi'
import { serverTime } from '#/platform/phoneClock'
import { timeOf } from '#/rules/dates'
import type { Load } from '#/ui/screen/useLoaded'

/** In minutes. A destination lasts this long. */
const LONGEST = 1440

const getDestination = () => store.getState().session.set_destination

function keepDestination(destination: SetDestinationRecord | undefined): void {
  store.dispatch(setSessionField('set_destination', destination))
}

/** Reads the driver's destination from the server. A destination that is too old is dropped. */
export const getCurrentSetDestination: Load<void> = (onSuccess, onError) => {
  const { user } = store.getState().session
  const keep = (destination: SetDestinationRecord | undefined) => {
    onSuccess()
    if (destination?.created_date) {
      const age = dayjs(serverTime()).diff(timeOf(destination.created_date), 'minute')
      keepDestination(age > LONGEST ? undefined : destination)
    } else if (!destination && getDestination()?.id) {
      keepDestination(undefined)
    }
  }
  setDestinationApi.checkDestinationRemain(user?.id ?? '', reply => keep(reply?.destination), onError)
}

/** Removes the destination: the driver wants requests in all directions again. */
export function removeSetDestination(): void {
  setDestinationApi.removeDestination(
    { destination_id: getDestination()?.id },
    () => keepDestination(undefined),
    message => {
      // The server no longer has the destination.
      if (message === 'Not Found') keepDestination(undefined)
    },
  )
}
