import type { Id } from '#/base/ids'
import { STATUS_ACCEPTED } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { EventBus } from '#/core/EventBus'
import { comeBackForWork } from '#/live/channel/goOnlineForWork'
import { compareNotes } from '#/live/inHand/compareNotes'
import { areHandsFull, doubt, holdJob, isBehindAnother, isFromList, settle } from '#/live/inHand/heldJobs'
import { readLists } from '#/live/inHand/readLists'
import { refuseThirdJob, returnToWork } from '#/live/inHand/returnToWork'

type ListedJob = {
  id: Id
  type: Service
  isScheduled: boolean
  /** Tells the server, and shows why it failed. A failure without a code is one without the server's word. */
  accept(onAccepted: () => void, onFailure: (message?: string, errorCode?: number) => void): void
  /** A job for later has joined the driver's own, or may have: its reply was lost. */
  onScheduled(): void
  onFailure?(): void
}

/** Accepts a job from a list. An immediate one becomes the job in hand, or waits behind the one that runs. */
export function takeListedJob({ id, type, isScheduled, accept, onScheduled, onFailure }: ListedJob): void {
  if (isScheduled) {
    const join = () => {
      onScheduled()
      readLists()
    }
    accept(join, (message, errorCode) => {
      // Without a network nothing was sent, and there is no message.
      if (message && errorCode === undefined) join()
      else onFailure?.()
    })
    return
  }
  if (areHandsFull()) {
    refuseThirdJob()
    return
  }

  const job = { id, status: STATUS_ACCEPTED, type }
  doubt(job)
  accept(
    () => {
      settle(job)
      holdJob(job)
      comeBackForWork()
      // A load that waits for another he finds in its list, where he stands.
      if (isFromList(job) && isBehindAnother(job)) EventBus.post('own_jobs', type)
      else returnToWork()
    },
    (_message, errorCode) => {
      if (errorCode === undefined) compareNotes()
      else settle(job)
      onFailure?.()
    },
  )
}
