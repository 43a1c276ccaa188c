import { useSelector } from 'react-redux'
import { Images } from '#/config/look/Images'
import { isFromList, isInHand } from '#/live/inHand/heldJobs'
import { dueJobs } from '#/live/inHand/listedJobs'
import { openOwnList } from '#/live/inHand/ownLists'
import { serviceNameOf } from '#/rules/driverServices'
import { Strings } from '#/strings/Strings'
import { MapButton, MapMenu } from '#/ui/buttons/MapButton'
import { useUpperCorner } from '#/ui/buttons/useCorner'

const waitingTypes = () => [
  ...new Set(
    dueJobs()
      .filter(job => isFromList(job) && !isInHand(job.type, job.id))
      .map(({ type }) => type),
  ),
]

/**
 * Leads from a running ride, rental or parcel to the orders and loads that wait in their lists. If both wait, the driver
 * chooses. From there, Back leads to the running job again.
 */
export function WaitingJobs() {
  const types = useSelector(waitingTypes, (before, now) => before.join() === now.join())
  const look = { label: Strings.MyJobs, icon: Images.ic_side_menu_my_schedule_ride, style: useUpperCorner() }
  if (types.length === 0) return null
  if (types.length === 1) return <MapButton {...look} onPress={() => openOwnList(types[0])} />
  const entries = types.map(type => ({ title: serviceNameOf(type), onSelect: () => openOwnList(type) }))
  return <MapMenu {...look} entries={entries} />
}
