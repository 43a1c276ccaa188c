import { isSameId } from '#/base/ids'
import { joinWords } from '#/base/joinWords'
import { A_MOMENT } from '#/base/within'
import { NOTIFICATION_TYPE } from '#/config/codes/Constants'
import type { LiveEventBody } from '#/core/liveEvents'
import type { UserRecord } from '#/core/records/driver'
import { store } from '#/core/store/store'
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { isKnownJob } from '#/live/inHand/heldJobs'
import { isReading, tell } from '#/live/notifications/notices'
import { receiveLine } from './chatLines'
import { isStranger } from './isStranger'

const nameOf = (rider: UserRecord = {}) => joinWords(rider.first_name, rider.last_name)

/** Files a line of the rider under the trip that it is about, and shows it to a driver who looks elsewhere. */
export function receiveChatMessage(line: LiveEventBody<'ReceiveMessage'>, event: LiveEvent): void {
  const { message: text, from_id = '', trip_id } = line
  const { trip, currentTrip } = store.getState().trip
  const tripId = trip_id || event.trip_id || currentTrip.id || ''
  if (isSameId(tripId, currentTrip.id) && isStranger(from_id, trip)) return
  // It may have waited for the phone until the job was over.
  if (event.age !== undefined && !isKnownJob(tripId)) return

  if (!receiveLine({ tripId, sender: String(from_id), text }, 'link', event.age)) return
  const notify = () => {
    if (isReading(tripId)) return
    const isInHand = isSameId(tripId, currentTrip.id)
    tell({
      topic: 'chat',
      job: { id: tripId },
      title: (isInHand && nameOf(trip?.user)) || 'Passenger',
      message: text,
      data: {
        type: NOTIFICATION_TYPE.Chat,
        data: JSON.stringify({ message: text, driver_id: from_id, trip_id: tripId }),
      },
    })
  }
  // The notice of its push message may have brought him back, and is about to open the chat.
  if (event.age === undefined) notify()
  else setTimeout(notify, A_MOMENT)
}
