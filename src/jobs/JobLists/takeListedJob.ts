import { useSyncExternalStore } from 'react'
import { type Id, isSameId } from '#/base/ids'
import { RIDE_ALREADY_ACCEPTED, STATUS_ACCEPTED } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { EventBus } from '#/core/EventBus'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { comeBackForWork } from '#/live/channel/goOnlineForWork'
import { compareNotes } from '#/live/inHand/compareNotes'
import { areHandsFull, holdJob, isBehindAnother, isFromList } from '#/live/inHand/heldJobs'
import { askFor, hearAnswer } from '#/live/inHand/lastWord'
import { tellOfOwn } from '#/live/inHand/missedNews'
import { readLists } from '#/live/inHand/readLists'
import { refuseThirdJob, returnToWork } from '#/live/inHand/returnToWork'
import { askStanding, driverIn } from '#/live/inHand/standing'
import { endNotice } from '#/live/notifications/notices'
import { createScreenState } from '#/ui/createScreenState'
import type { PagedRows } from '#/ui/lists/usePagedList'

type ListedJob<Row> = {
  id: Id
  type: Service
  isScheduled: boolean
  /** Where the driver has found it. */
  list: PagedRows<Row>
  /** Tells the server, and shows why it failed. A failure without a code is one without the server's word. */
  accept(onAccepted: () => void, onFailure: (message?: string, errorCode?: number) => void): void
  /** A job for later has joined the driver's own, or may have: its reply was lost. */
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

/** An immediate job becomes the one in hand, or waits behind the one that runs. `wasFirst` as he asked for it. */
function begin(job: CurrentTrip & { type: Service }, wasFirst: boolean): void {
  holdJob(job)
  comeBackForWork()
  const isBehind = isBehindAnother(job)
  // A request has overtaken it, and he has gone on with that.
  if (isBehind && wasFirst) tellOfOwn('given', job)
  // A load that waits for another he finds in its list, where he stands.
  else if (isBehind && isFromList(job)) EventBus.post('own_jobs', job.type)
  else returnToWork()
}

/** Accepts a job from a list, one at a time: who sees nothing happen would else have two. */
export function takeListedJob<Row>({
  id,
  type,
  isScheduled,
  list,
  accept,
  onScheduled,
}: ListedJob<Row>): void {
  if (askedJob()) return
  if (!isScheduled && areHandsFull()) {
    refuseThirdJob()
    return
  }

  const job = { id, status: STATUS_ACCEPTED, type }
  const wasFirst = !isBehindAnother(job)
  const take = () => {
    list.changeRows(rows => rows.filter(row => !isSameId(list.idOf?.(row), id)))
    endNotice('open', { type })
    hearAnswer(job)
    if (!isScheduled) return begin(job, wasFirst)
    list.reload()
    onScheduled()
    readLists()
  }
  write({ asked: job, token: store.getState().session.token })
  if (!isScheduled) askFor(job)
  // His list may name it before the reply has come, and then it is no news.
  else hearAnswer(job)
  accept(
    () => {
      write({ asked: undefined })
      take()
    },
    async (message, errorCode) => {
      // He may be the one who has it, by an accept whose reply was lost. A record that names nobody does not say so.
      const told = errorCode === RIDE_ALREADY_ACCEPTED ? await askStanding(job) : undefined
      const isHis = told?.standing === 'his' && !!told.record && !!driverIn(told.record)
      write({ asked: undefined })
      // Without a network nothing was sent, and there is no message.
      const mayHaveJoined = isScheduled && !!message && errorCode === undefined
      if (mayHaveJoined || isHis) return take()
      // Somebody else's goes from the list.
      list.reload()
      if (errorCode !== undefined) hearAnswer(job, true)
      else if (!isScheduled) compareNotes()
    },
  )
}
