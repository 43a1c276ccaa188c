import type { Id } from '#/base/ids'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'

/** The trip that the chat with these params is about. If they name none, it is the running one. */
export const jobOfChat = (params: RouteParams['Chat']): Id =>
  params?.tripId ?? store.getState().trip.currentTrip.id ?? ''
