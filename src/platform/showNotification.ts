// The page and the service worker share this.
import { isIPhone } from './phoneSystem'

/** TypeScript does not know all options. */
export type Look = NotificationOptions & {
  /** Whether the phone sounds again if the notification replaces an earlier one. */
  renotify?: boolean
  vibrate?: number[]
  actions?: readonly { action: string; title: string }[]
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
  if (!isIPhone()) return worker.showNotification(title, { ...look, vibrate } as NotificationOptions)
  const earlier = await worker.getNotifications({ tag: look.tag }).catch(() => [])
  const isKnown = !look.renotify && earlier.length > 0
  await worker.showNotification(title, { ...look, silent: look.silent || isKnown })
  for (const notification of earlier) notification.close()
}
