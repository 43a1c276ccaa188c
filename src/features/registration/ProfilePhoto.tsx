import { Image, Pressable, StyleSheet } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { Strings } from '#/strings/Strings'
import { Tooltip } from '#/ui/dialogs/Tooltip'
import { RoundPhoto } from '#/ui/photos/RoundPhoto'
import { usePhotoHint } from './usePhotoHint'

type Props = {
  uri?: string
  /** Without `onPress` the photo cannot be changed. */
  onPress?: () => void
  hasInfoBadge?: boolean
  /** Milliseconds until the hint opens by itself, in the editions that want that. */
  hintDelay?: number
}

/** The driver's photo in a form, with the hint at what it must show. */
export function ProfilePhoto({ uri, onPress, hasInfoBadge = true, hintDelay }: Props) {
  const { tooltip, open } = usePhotoHint(EditionConfig.profilePicToolTipVisible, hintDelay)
  return (
    <Tooltip {...tooltip} text={Strings.profilePicToolTipMsg}>
      <RoundPhoto
        label={Strings.profile_photo}
        uri={uri}
        placeholder={Images.ic_default_user_image}
        onPress={onPress}
      />
      {hasInfoBadge && (
        <Pressable role="button" aria-label={Strings.Knowmore} style={styles.info} onPress={open}>
          <Image source={Images.ic_InfoBlueIcon} style={styles.infoBadge} />
        </Pressable>
      )}
    </Tooltip>
  )
}

const styles = StyleSheet.create({
  info: { position: 'absolute', top: -10, end: -10, padding: 10 },
  infoBadge: { width: 20, height: 20, borderRadius: 10, backgroundColor: Colors.Defaultwhite },
})
