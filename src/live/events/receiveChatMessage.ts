import { type Id, isSameId } from '#/base/ids'
import { fullName, joinWords } from '#/base/joinWords'
import { A_MOMENT, within } from '#/base/within'
import { NOTIFICATION_TYPE } from '#/config/codes/Constants'
import type { LiveEventBody } from '#/core/liveEvents'
import { store } from '#/core/store/store'
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { findKnownJob } from '#/live/inHand/heldJobs'
import { isReading, numberOf, tell } from '#/live/notifications/notices'
import { tripApi } from '#/net/clients/tripApi'
import { jobNumber } from '#/rules/tripTexts'
import { receiveLine } from './chatLines'
import { isStranger } from './isStranger'

/** The names of riders that the phone had to look up, by their ids. */
const names = new Map<string, Promise<string>>()

function lookUpName(rider: string): Promise<string> {
  const name =
    names.get(rider) ??
    new Promise<string>((resolve, reject) =>
      tripApi.getTripUser(rider, ({ user }) => resolve(fullName(user)), reject),
    )
  names.set(rider, name)
  name.catch(() => names.delete(rider))
  return name
}

/** The title of the notice for a message about another trip than the running one. It says which rider has written. */
async function titleOf(tripId: Id, sender: string): Promise<string> {
  const name = sender && (await within(A_MOMENT, lookUpName(sender)))
  return name || joinWords('Passenger', jobNumber(numberOf(findKnownJob(tripId) ?? {})))
}

/** Adds a rider's message to the chat of its trip. If that chat is not open, the driver gets a notice. */
export function receiveChatMessage(line: LiveEventBody<'ReceiveMessage'>, event: LiveEvent): void {
  const { message: text, from_id = '', trip_id } = line
  const { trip, currentTrip } = store.getState().trip
  const tripId = trip_id || event.trip_id || currentTrip.id || ''
  if (isSameId(tripId, currentTrip.id) && isStranger(from_id, trip)) return
  // The message may have waited for the phone until the job was over.
  if (event.age !== undefined && !findKnownJob(tripId)) return

  if (!receiveLine({ tripId, sender: String(from_id), text }, 'link', event.age)) return
  const known = isSameId(tripId, currentTrip.id) && fullName(trip?.user)
  async function notify(): Promise<void> {
    const title = known || (await titleOf(tripId, String(from_id)))
    if (isReading(tripId)) return
    const data = JSON.stringify({ message: text, driver_id: from_id, trip_id: tripId })
    const userInfo = { type: NOTIFICATION_TYPE.Chat, data }
    tell({ topic: 'chat', job: { id: tripId }, title, message: text, data: userInfo })
  }
  // The driver may have tapped the notice of the push message with the same text. Then the chat is about to open.
  if (event.age === undefined) notify()
  else setTimeout(notify, A_MOMENT)
}
