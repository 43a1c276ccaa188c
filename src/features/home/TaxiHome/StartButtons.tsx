import { useSelector } from 'react-redux'
import { isSameId } from '#/base/ids'
import { specialCompanies } from '#/config/company/specialCompanies'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { State } from '#/core/store/store'
import { streetPickupClicked } from '#/features/home/streetPickup/streetPickupClicked'
import { openWorkOrHome } from '#/live/inHand/workScreens'
import { isBusy } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import { MapMenu, type MapMenuEntry } from '#/ui/buttons/MapMenu'
import { useCorner } from '#/ui/buttons/useCorner'

/** The driver may have come here from a running job. Then he can book no other trip, and is led back to that job. */
const tokenBookingClicked = () => (isBusy() ? openWorkOrHome() : NavigationService.push('ScanQrToken'))

/** The buttons to start a trip without a request, as far as the company allows that. */
export function StartButtons() {
  const place = useCorner()('end', 1)
  const config = useSelector(({ session }: State) => session.company_config?.trip_config)
  const isBranded = useSelector(({ session }: State) =>
    isSameId(session.company?.company_id, specialCompanies.brandPictures),
  )
  const entries: MapMenuEntry[] = []
  if (config?.token_booking_enabled === 'Y') {
    const icon = Images.ic_TokenBooking
    entries.push({ label: Strings.TokenBooking, icon, onPress: tokenBookingClicked })
  }
  if (config?.street_pickup_enabled === 'Y') {
    const icon = isBranded ? Images.ic_Brand_StreetPickup : Images.ic_StreetPickup
    entries.push({ label: Strings.StreetPickup, icon, onPress: streetPickupClicked })
  }

  const [first, second] = entries
  const color = Colors.SecondaryColor700
  if (!first) return null
  if (!second) return <MapButton {...first} style={{ ...place, backgroundColor: color }} />
  const label = `${first.label}, ${second.label}`
  return <MapMenu label={label} icon={Images.ic_AddWhite} entries={entries} {...place} color={color} />
}
