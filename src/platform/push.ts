export type PushMessage = { id?: string; data?: Record<string, string>; title?: string; body?: string }

/** The notification whose tap opened the application, or nothing. Always settles. */
export async function getInitialNotification(): Promise<PushMessage | null> {
  return null
}

/** Calls back for a notification tapped while the application ran in the background. */
export function onNotificationOpenedApp(_listener: (message: PushMessage) => void): () => void {
  return () => {}
}
