import { useEffect, useState } from 'react'
import { type Id, isSameId } from '#/base/ids'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { forgetQueue, isAsking, keepNumber, leaveFromQueue, stayOutOf } from '#/live/location/queue'
import { DashboardApi, ownQueuePlace, type QueuePlace } from '#/net/clients/DashboardApi'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'

/** Milliseconds. */
const BETWEEN_QUESTIONS = 30_000

/**
 * Whether the driver is still in this queue. While a reply is on its way, he may have left it, and even joined the next
 * one.
 */
const standsAt = ({ queue_id }: QueuePlace) => isSameId(queue_id, store.getState().session.queue_id)

function leaveAndClose(key: string, noteLeft: () => void, queue?: Id): void {
  const close = () => {
    noteLeft()
    NavigationService.close({ key })
  }
  leaveFromQueue(close, queue)
}

function getQueueNo(key: string): void {
  // The driver has left the queue's area, or a request has taken him out.
  if (!store.getState().session.is_in_queue) {
    NavigationService.close({ key })
    return
  }
  const place = ownQueuePlace()
  DashboardApi.getQueueNoAPI(place, reply => {
    // The server may say "no place" because the driver is just leaving, and the answer to that is still on its way.
    if (!reply || !standsAt(place) || isAsking()) return
    const number = Number(reply.sequance_number)
    if (number <= 0) leaveAndClose(key, forgetQueue)
    else keepNumber(number)
  })
}

/** Keeps the driver's number current while the route with this key is open. */
export function useQueue(key: string) {
  useEffect(() => {
    getQueueNo(key)
    const timer = setInterval(getQueueNo, BETWEEN_QUESTIONS, key)
    return () => clearInterval(timer)
  }, [key])

  // After a request the phone treats the driver as out of the queue until his next position, but the server may have
  // kept his place. So the queue is noted as the screen opens, and left by this id.
  const [opened] = useState(() => store.getState().session.queue_id)

  return {
    askToLeave(): void {
      confirm({
        title: Strings.leave_queue,
        message: Strings.leave_from_queue_message,
        onYes() {
          const { is_in_queue, queue_id } = store.getState().session
          const queue = is_in_queue ? queue_id : opened
          leaveAndClose(key, () => stayOutOf(queue), queue)
        },
      })
    },
  }
}
