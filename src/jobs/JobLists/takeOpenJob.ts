import { useSyncExternalStore } from 'react'
import { type Id, isSameId } from '#/base/ids'
import { STATUS_ACCEPTED } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { EventBus } from '#/core/EventBus'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { goOnlineIfAtWork } from '#/live/channel/goOnlineForWork'
import { acceptJob, type SendAccept } from '#/live/inHand/acceptJob'
import { compareNotes } from '#/live/inHand/compareNotes'
import { areHandsFull, holdJob, isBehindAnother, isFromList, isHeld } from '#/live/inHand/heldJobs'
import { isAskedFor } from '#/live/inHand/lastWord'
import { tellOfOwn } from '#/live/inHand/missedNews'
import { readLists } from '#/live/inHand/readLists'
import { openNewJob, openWorkOrHome, refuseThirdJob } from '#/live/inHand/workScreens'
import { endTopic } from '#/live/notifications/notices'
import { createScreenState } from '#/ui/createScreenState'
import type { PagedRows } from '#/ui/lists/usePagedList'

type OpenJob<Row> = {
  id: Id
  type: Service
  isScheduled: boolean
  /** The list in which the driver has found the job. */
  list: PagedRows<Row>
  /** The driver knows the job by this number. */
  number?: Id
  /** Tells the server. If that fails, it shows why. */
  accept: SendAccept
  /** Called when a booked job has joined the driver's own jobs. */
  onScheduled(): void
}

const { read, write, subscribe } = createScreenState<{ asked?: JobName; token?: string }>({})

/** The job whose accept has no answer yet. Once the session has ended, none may come. */
const askedJob = () => (read().token === store.getState().session.token ? read().asked : undefined)

/** The buttons of a service's list while an accept has no answer: the pressed one is busy, the others are disabled. */
export function useAcceptButtons(type: Service) {
  const asked = useSyncExternalStore(subscribe, askedJob)
  return (id: Id | undefined) => {
    const showProgress = isSameJob(asked, { id, type })
    return { showProgress, disabled: !!asked && !showProgress }
  }
}

/**
 * Begins a job that is not booked for later: it opens, or waits behind another one. `hasGoneOn` tells whether the driver
 * has gone on with something else since he accepted it.
 */
function begin(job: CurrentTrip & { id: Id; type: Service }, hasGoneOn: boolean): void {
  const isOpenAlready = isHeld(job)
  holdJob(job)
  goOnlineIfAtWork()
  // The driver is looking at the list of open jobs, in which this one no longer stands.
  if (isBehindAnother(job) && !hasGoneOn) {
    if (isFromList(job)) EventBus.post('own_jobs', job.type)
    else openWorkOrHome()
  }
  openNewJob(job, { isOpenAlready, hasGoneOn })
}

/** Accepts a job from a list, one at a time. A driver who saw nothing happen would press the next one, and have two. */
export async function takeOpenJob<Row>({
  id,
  type,
  number,
  isScheduled,
  list,
  accept,
  onScheduled,
}: OpenJob<Row>): Promise<void> {
  if (askedJob()) return
  const job = { id, status: STATUS_ACCEPTED, type }
  if (!isScheduled && !isFromList(job) && !isAskedFor(job) && areHandsFull()) {
    refuseThirdJob()
    return
  }

  const wasFirst = !isBehindAnother(job)
  const freeButtons = () => read().asked === job && write({ asked: undefined })
  write({ asked: job, token: store.getState().session.token })
  const outcome = await acceptJob(job, accept, { number, isForLater: isScheduled, onSilence: freeButtons })
  freeButtons()
  if (outcome?.standing !== 'his') {
    // If somebody else has got the job, it disappears from the list.
    list.reload()
    // The record that the phone has read may be older than the accept. Then the server names the job as the active one.
    if (outcome?.isFoundOut) compareNotes()
    return
  }
  const { isFoundOut = false } = outcome
  list.changeRows(rows => rows.filter(row => !isSameId(list.idOf?.(row), id)))
  endTopic('open', type)
  // Another request may have been accepted since, so that this job has to wait.
  if (!isScheduled) return begin(job, wasFirst || isFoundOut)
  if (isFoundOut) tellOfOwn('given', job)
  list.reload()
  onScheduled()
  readLists()
}
