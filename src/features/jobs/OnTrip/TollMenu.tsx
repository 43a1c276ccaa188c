import { Images } from '#/config/look/Images'
import { Strings } from '#/strings/Strings'
import { MapMenu } from '#/ui/buttons/MapMenu'

type Props = { onView: () => void; onAdd: () => void }

/** A button over the map that opens into the two things to do with tolls. */
export const TollMenu = ({ onView, onAdd }: Props) => (
  <MapMenu
    label={Strings.tolls}
    icon={Images.ic_MoreDefaultIcon}
    bottom={84}
    entries={[
      { label: Strings.ViewTollsHeaderTitle, icon: Images.ic_ViewTollIcon, onPress: onView },
      { label: Strings.AddTollTitle, icon: Images.ic_AddTollsIcon, onPress: onAdd },
    ]}
  />
)
