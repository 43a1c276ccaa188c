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
import { openWorkOrHome, refuseThirdJob } from '#/live/inHand/workScreens'
import { endTopic } from '#/live/notifications/notices'
import { createScreenState } from '#/ui/createScreenState'
import type { PagedRows } from '#/ui/lists/usePagedList'

type ListedJob<Row> = {
  id: Id
  type: Service
  isScheduled: boolean
  /** Where the driver has found it. */
  list: PagedRows<Row>
  /** The driver knows the job by this number. */
  number?: Id
  /** Tells the server, and shows why it failed. */
  accept: SendAccept
  /** A job for later has joined the driver's own. */
  onScheduled(): void
}

const { read, write, subscribe } = createScreenState<{ asked?: JobName; token?: string }>({})

/** The job for which the server is being asked. No answer comes once the session has ended. */
const askedJob = () => (read().token === store.getState().session.token ? read().asked : undefined)

/** How the buttons of a service's list look while a job is asked for: the one pressed is busy, and no other takes a press. */
export function useAcceptButtons(type: Service) {
  const asked = useSyncExternalStore(subscribe, askedJob)
  return (id: Id | undefined) => {
    const showProgress = isSameJob(asked, { id, type })
    return { showProgress, disabled: !!asked && !showProgress }
  }
}

/**
 * An immediate job becomes the one in hand, or waits behind the one that runs. `isNews` tells whether the driver has gone on
 * with something else since he asked for it.
 */
function begin(job: CurrentTrip & { type: Service }, isNews: boolean): void {
  // Its screen may have opened already, as the server named it as the active job.
  const isOpenAlready = isHeld(job)
  holdJob(job)
  goOnlineIfAtWork()
  if (isOpenAlready) return
  const isBehind = isBehindAnother(job)
  if (isBehind && isNews) tellOfOwn('given', job)
  // A load that waits for another he finds in its list, where he stands.
  else if (isBehind && isFromList(job)) EventBus.post('own_jobs', job.type)
  else openWorkOrHome()
}

/** Accepts a job from a list, one at a time: a driver who sees nothing happen would press the next one, and have two. */
export async function takeListedJob<Row>({
  id,
  type,
  number,
  isScheduled,
  list,
  accept,
  onScheduled,
}: ListedJob<Row>): Promise<void> {
  if (askedJob()) return
  const job = { id, status: STATUS_ACCEPTED, type }
  if (!isScheduled && !isAskedFor(job) && areHandsFull()) {
    refuseThirdJob()
    return
  }

  const wasFirst = !isBehindAnother(job)
  const freeButtons = () => read().asked === job && write({ asked: undefined })
  write({ asked: job, token: store.getState().session.token })
  const outcome = await acceptJob(job, accept, { number, isForLater: isScheduled, onSilence: freeButtons })
  freeButtons()
  if (outcome?.standing !== 'his') {
    // Somebody else's goes from the list.
    list.reload()
    // The record may be older than the accept: then the server names the job as the active one.
    if (outcome?.isFoundOut) compareNotes()
    return
  }
  const { isFoundOut = false } = outcome
  list.changeRows(rows => rows.filter(row => !isSameId(list.idOf?.(row), id)))
  endTopic('open', type)
  // A request may have overtaken it.
  if (!isScheduled) return begin(job, wasFirst || isFoundOut)
  if (isFoundOut) tellOfOwn('given', job)
  list.reload()
  onScheduled()
  readLists()
}
