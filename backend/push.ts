/*
 * Carries one tapped notification from the desk to the application. The desk action stores it in
 * the shared pushes state, and the route hands it out once and clears it, so the next request gets
 * null. A second tap before that replaces the first.
 */
import type { DeskAction } from './desk/DeskAction.ts'
import { plain } from './http.ts'
import type { Route } from './Route.ts'

type PushMessage = { id: string; title: string; body: string; data: Record<string, string> }

export const newPushes = () => ({
  count: 0,
  /** The notification that the driver tapped; it opens the application at its next start. */
  tapped: null as PushMessage | null,
})

export const pushRoutes: Route[] = [
  {
    method: 'GET',
    for: 'anyone',
    path: 'push/opening',
    answer({ pushes }) {
      const message = pushes.tapped
      pushes.tapped = null
      return plain(message)
    },
  },
]

export const pushActions: DeskAction[] = [
  {
    name: 'push',
    label: 'Tap a notification that opens the application',
    fields: () => ({ type: 'chat', title: 'News', message: 'Tap to read', tripId: '' }),
    run({ pushes }, fields) {
      // Empty fields are dropped: the default form gives data with type, title and message, but no
      // tripId.
      const data = Object.fromEntries(Object.entries(fields).filter(([, value]) => value))
      const { title = '', message = '' } = data
      pushes.tapped = { id: String(++pushes.count), title, body: message, data }
      return pushes.tapped
    },
  },
]
