// Shows the application's notifications, and hands it the one that is tapped, even when its page has been closed.

addEventListener('install', () => skipWaiting())
addEventListener('activate', event => event.waitUntil(clients.claim()))

async function open(notification) {
  const pages = await clients.matchAll({ type: 'window', includeUncontrolled: true })
  const application = pages.find(({ url }) => url.replace(/[?#].*/, '') === registration.scope)
  if (application) {
    application.postMessage({ notification })
    return application.focus()
  }
  return clients.openWindow(`./?notification=${encodeURIComponent(JSON.stringify(notification))}`)
}

addEventListener('notificationclick', event => {
  const { tag, data } = event.notification
  event.notification.close()
  event.waitUntil(open({ id: tag, data }))
})
