import { useSelector } from 'react-redux'
import { Images } from '#/config/look/Images'
import { isFromList, isInHand } from '#/live/inHand/heldJobs'
import { dueJobs } from '#/live/inHand/listedJobs'
import { openOwnList } from '#/live/inHand/ownLists'
import { Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import { useUpperCorner } from '#/ui/buttons/useCorner'

/**
 * Leads from a running ride, rental or parcel to the orders and loads that wait in their lists. From there, Back leads to
 * the running job again.
 */
export function WaitingJobs() {
  const type = useSelector(() => dueJobs().find(job => isFromList(job) && !isInHand(job.type, job.id))?.type)
  const place = useUpperCorner()
  if (type === undefined) return null
  return (
    <MapButton
      label={Strings.MyJobs}
      icon={Images.ic_side_menu_my_schedule_ride}
      style={place}
      onPress={() => openOwnList(type)}
    />
  )
}
