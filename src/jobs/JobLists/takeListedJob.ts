import { type Id, isSameId } from '#/base/ids'
import { RIDE_ALREADY_ACCEPTED, STATUS_ACCEPTED } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { EventBus } from '#/core/EventBus'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { comeBackForWork } from '#/live/channel/goOnlineForWork'
import { compareNotes } from '#/live/inHand/compareNotes'
import { areHandsFull, doubt, holdJob, isBehindAnother, isFromList, settle } from '#/live/inHand/heldJobs'
import { readLists } from '#/live/inHand/readLists'
import { refuseThirdJob, returnToWork } from '#/live/inHand/returnToWork'
import { askStanding } from '#/live/inHand/standing'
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

/** An immediate job becomes the one in hand, or waits behind the one that runs. */
function begin(job: CurrentTrip & { type: Service }): void {
  settle(job)
  holdJob(job)
  comeBackForWork()
  // A load that waits for another he finds in its list, where he stands.
  if (isFromList(job) && isBehindAnother(job)) EventBus.post('own_jobs', job.type)
  else returnToWork()
}

/** Accepts a job from a list, and leaves no row standing that is not open to him any more. */
export function takeListedJob<Row>({
  id,
  type,
  isScheduled,
  list,
  accept,
  onScheduled,
}: ListedJob<Row>): void {
  if (!isScheduled && areHandsFull()) {
    refuseThirdJob()
    return
  }

  const job = { id, status: STATUS_ACCEPTED, type }
  const take = () => {
    list.changeRows(rows => rows.filter(row => !isSameId(list.idOf?.(row), id)))
    if (!isScheduled) return begin(job)
    list.reload()
    onScheduled()
    readLists()
  }
  if (!isScheduled) doubt(job)
  accept(take, async (message, errorCode) => {
    // He may be the one who has it, by an accept whose reply was lost.
    const told = errorCode === RIDE_ALREADY_ACCEPTED ? await askStanding(job) : undefined
    // Without a network nothing was sent, and there is no message.
    const mayHaveJoined = isScheduled && !!message && errorCode === undefined
    if (mayHaveJoined || told?.standing === 'his') return take()
    // Somebody else's goes from the list.
    list.reload()
    if (errorCode !== undefined) settle(job)
    else if (!isScheduled) compareNotes()
  })
}
