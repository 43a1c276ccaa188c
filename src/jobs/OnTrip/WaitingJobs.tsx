import { useSelector } from 'react-redux'
import { joinWords } from '#/base/joinWords'
import { Images } from '#/config/look/Images'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { isFromList, isRunningJob, waitingTrips } from '#/live/inHand/heldJobs'
import { dueJobs } from '#/live/inHand/listedJobs'
import { openOwnJob, openOwnList } from '#/live/inHand/ownLists'
import { numberOf } from '#/live/notifications/notices'
import { serviceNameOf } from '#/rules/driverServices'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { MapButton, MapPopupMenu } from '#/ui/buttons/MapButton'
import { useUpperCorner } from '#/ui/buttons/useCorner'

const tripEntry = (job: CurrentTrip) => ({
  title: joinWords(serviceNameOf(job.type), jobNumber(numberOf(job))),
  onSelect: () => openOwnJob(job),
})

const listEntry = (type: number | undefined) => ({
  title: serviceNameOf(type),
  onSelect: () => openOwnList(type),
})

const waitingLists = () =>
  new Set(
    dueJobs()
      .filter(job => isFromList(job) && !isRunningJob(job.type, job.id))
      .map(({ type }) => type),
  )

/**
 * Leads from a running job to those that wait: the rides, rentals and parcels that follow it, and the lists of orders and
 * loads. If several wait, the driver chooses. From there, Back leads to the running job again. Set `hasLists` where Back
 * leads to the lists.
 */
export function WaitingJobs({ hasLists }: { hasLists?: boolean }) {
  const entries = useSelector(
    () => [...waitingTrips().map(tripEntry), ...(hasLists ? [] : [...waitingLists()].map(listEntry))],
    (before, now) => before.map(({ title }) => title).join() === now.map(({ title }) => title).join(),
  )
  const look = { label: Strings.MyJobs, icon: Images.ic_side_menu_my_schedule_ride, style: useUpperCorner() }
  const [first, ...others] = entries
  if (!first) return null
  if (others.length === 0) return <MapButton {...look} onPress={first.onSelect} />
  return <MapPopupMenu {...look} entries={entries} />
}
