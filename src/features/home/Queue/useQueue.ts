import { useEffect, useState } from 'react'
import { type Id, isSameId } from '#/base/ids'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { clearQueue, isAsking, leaveFromQueue, stayOutOf } from '#/live/location/queue'
import { DashboardApi, ownQueuePlace, type QueuePlace } from '#/net/clients/DashboardApi'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'

/** Milliseconds. */
const BETWEEN_QUESTIONS = 30_000

/** While a reply is on its way the driver may leave the queue, and even enter the next one. */
const standsAt = ({ queue_id }: QueuePlace) => isSameId(queue_id, store.getState().session.queue_id)

function leaveQueue(key: string, noteLeft: () => void, queue?: Id): void {
  const close = () => {
    noteLeft()
    NavigationService.close({ key })
  }
  leaveFromQueue(close, queue)
}

function getQueueNo(key: string): void {
  // He has driven out of the queue's area, or a request has taken him out.
  if (!store.getState().session.is_in_queue) {
    NavigationService.close({ key })
    return
  }
  const place = ownQueuePlace()
  DashboardApi.getQueueNoAPI(place, reply => {
    // "None" may come of his own leaving, whose answer is still on its way.
    if (!reply || !standsAt(place) || isAsking()) return
    const number = Number(reply.sequance_number)
    if (number <= 0) leaveQueue(key, clearQueue)
    else store.dispatch(setSessionField('queue_no', number))
  })
}

/** Keeps the driver's number current while the route with this key is open. */
export function useQueue(key: string) {
  useEffect(() => {
    getQueueNo(key)
    const timer = setInterval(getQueueNo, BETWEEN_QUESTIONS, key)
    return () => clearInterval(timer)
  }, [key])

  // After a request the phone takes him for out, until his next position. The server may have kept his place.
  const [opened] = useState(() => store.getState().session.queue_id)

  return {
    askToLeave(): void {
      confirm({
        title: Strings.leave_queue,
        message: Strings.leave_from_queue_message,
        onYes() {
          const { is_in_queue, queue_id } = store.getState().session
          const queue = is_in_queue ? queue_id : opened
          leaveQueue(key, () => stayOutOf(queue), queue)
        },
      })
    },
  }
}
