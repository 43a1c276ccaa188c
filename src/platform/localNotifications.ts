/** Takes a notification of the application off the phone's screen. A notification's tag is its id. */
export async function cancel(id: string): Promise<void> {
  const worker = await navigator.serviceWorker?.getRegistration()
  const shown = await worker?.getNotifications({ tag: id })
  for (const notification of shown ?? []) notification.close()
}
