// The page and the service worker share this.
import { matterOf } from './matters'
import { isIPhone } from './phoneSystem'

/** TypeScript does not know all options. */
export type Look = NotificationOptions & {
  /** Whether the phone sounds again if the notification replaces an earlier one. */
  renotify?: boolean
  vibrate?: number[]
  actions?: readonly { action: string; title: string }[]
}

/** TypeScript does not know when a notification was shown. */
type Shown = Notification & { timestamp: number }

const isOfLoss = ({ tag, data }: Pick<NotificationOptions, 'tag' | 'data'>) =>
  matterOf({ id: tag, data: data ?? undefined })?.topic === 'lost'

const MOST_LOSSES = 5

/**
 * Nothing ends the notices of lost jobs, and an Android phone keeps only some 25 notices of an application: it drops each
 * further one without a word, also that of a request. So only the latest of them stay.
 */
async function endOldLosses(worker: ServiceWorkerRegistration): Promise<void> {
  const losses = ((await worker.getNotifications()) as Shown[]).filter(isOfLoss)
  losses.sort((one, other) => other.timestamp - one.timestamp)
  for (const loss of losses.slice(MOST_LOSSES)) loss.close()
}

/**
 * Shows a notification of the phone, which replaces the earlier one with the same tag. An iPhone knows neither `tag` nor
 * `renotify`, so there both are done here. The earlier one goes last, because a push message must never be without a
 * notification.
 */
export async function showNotification(
  worker: ServiceWorkerRegistration,
  title: string,
  { vibrate, ...look }: Look,
): Promise<void> {
  if (!isIPhone()) {
    await worker.showNotification(title, { ...look, vibrate } as NotificationOptions)
    if (isOfLoss(look)) await endOldLosses(worker).catch(error => console.warn('Old notices stay', error))
    return
  }
  const earlier = await worker.getNotifications({ tag: look.tag }).catch(() => [])
  const isKnown = !look.renotify && earlier.length > 0
  await worker.showNotification(title, { ...look, silent: look.silent || isKnown })
  for (const notification of earlier) notification.close()
}
