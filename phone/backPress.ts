import { isCovered } from './cover'

type Listener = () => boolean | null | undefined
type Close = () => void

const alerts: Close[] = []
const modals: Close[] = []
const listeners: { listener: Listener }[] = []

function enter<One>(list: One[], one: One): () => void {
  list.push(one)
  return () => {
    const place = list.lastIndexOf(one)
    if (place >= 0) list.splice(place, 1)
  }
}

/** While an alert or a modal is open, the latest one gets each press and nobody else does; alerts come before modals. */
export const takePressesForAlert = (onPress: Close) => enter(alerts, onPress)
export const takePressesForModal = (onPress: Close) => enter(modals, onPress)

export const addPressListener = (listener: Listener) => enter(listeners, { listener })

/** What a press of the phone's back button does. False when nobody wanted it. What is covered is not asked. */
export function offerPress(): boolean {
  const open = alerts.at(-1) ?? modals.at(-1)
  if (open) {
    open()
    return true
  }
  return isCovered() || listeners.toReversed().some(({ listener }) => listener())
}
