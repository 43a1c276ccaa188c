/*
 * Lays the SOS button and a toll menu over the map and passes their presses to the handlers in
 * `control`. It holds no state of its own: whether tolls appear follows from the company's
 * settings in the store, and SOS from a prop.
 */
import { useEffect } from 'react'
import { useSelector } from 'react-redux'
import { Images } from '#/config/look/Images'
import type { State } from '#/core/store/store'
import { lookForContacts } from '#/net/clients/emergencyContacts'
import { Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import { MapMenu } from '#/ui/buttons/MapMenu'
import { useCorner } from '#/ui/buttons/useCorner'

type Props = { control: Record<'onSos' | 'onViewToll' | 'onOpenToll', () => void>; hasSos?: boolean }

/** The buttons over the map while the customer or his goods are on board: SOS, and tolls if the company has them. */
export function UnderWayButtons({ control, hasSos = true }: Props) {
  const corner = useCorner()
  // Runs once when the buttons appear, not at each redraw. React takes a function returned by an
  // effect as its cleanup.
  useEffect(lookForContacts, [])
  // Until the company's settings are loaded this is false, so the toll menu stays away; it appears
  // by itself once they say 'Y'.
  const hasTolls = useSelector(
    ({ session }: State) => session.company_config?.trip_config.tolls_enabled === 'Y',
  )
  return (
    <>
      {hasSos && (
        <MapButton
          label="SOS"
          caption="SOS"
          icon={Images.Ic_shield}
          style={corner('start', 0)}
          onPress={control.onSos}
        />
      )}
      {hasTolls && (
        <MapMenu
          label={Strings.tolls}
          icon={Images.ic_MoreDefaultIcon}
          {...corner('end', 1)}
          entries={[
            {
              label: Strings.ViewTollsHeaderTitle,
              icon: Images.ic_ViewTollIcon,
              onPress: control.onViewToll,
            },
            { label: Strings.AddTollTitle, icon: Images.ic_AddTollsIcon, onPress: control.onOpenToll },
          ]}
        />
      )}
    </>
  )
}
