import { cancel } from '#/platform/localNotifications'
import { getInitialNotification, type PushMessage } from '#/platform/push'

let isTaken = false

/** The notification whose tap opened the application. It is handed over once, and then gone from the phone's list. */
export async function takeOpeningNotice(): Promise<PushMessage['data']> {
  if (isTaken) return undefined
  isTaken = true
  const opening = await getInitialNotification()
  const id = opening?.data?.id ?? opening?.id
  if (id) cancel(id)
  return opening?.data
}
