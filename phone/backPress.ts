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

/**
 * While alerts or modals are open, only the latest one gets the presses on the back button. Alerts come before modals.
 */
export const takePressesForAlert = (onPress: Close) => enter(alerts, onPress)
export const takePressesForModal = (onPress: Close) => enter(modals, onPress)

export const addPressListener = (listener: Listener) => enter(listeners, { listener })

/**
 * Hands a press on the phone's back button to the alert, modal or listener that handles it. Returns false if none does.
 * Listeners of covered screens are not called.
 */
export function offerPress(): boolean {
  const open = alerts.at(-1) ?? modals.at(-1)
  if (open) {
    open()
    return true
  }
  return isCovered() || listeners.toReversed().some(({ listener }) => listener())
}
