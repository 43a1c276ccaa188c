import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { MapButton } from '#/ui/buttons/MapButton'
import { useUpperCorner } from '#/ui/buttons/useCorner'
import { mirrored } from '#/ui/mirrored'

/** The back button over a job's map, for a job that the driver may leave and come back to. */
export const BackButton = ({ onPress }: { onPress: () => void }) => (
  <MapButton
    label="Back"
    icon={Images.ic_BackWhiteIcon}
    iconColor={Colors.BlackColor900}
    style={[useUpperCorner(), mirrored()]}
    onPress={onPress}
  />
)
