/*
 * Draws the network image if `uri` is set and not empty, else the placeholder, and lets `onPress`
 * decide both whether the button works and whether it carries the upload badge.
 */
import { Image, type ImageSourcePropType, Pressable, StyleSheet } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { MyNetworkImage } from '#/ui/MyNetworkImage'

type Props = { label: string; uri?: string; placeholder: ImageSourcePropType; onPress?: () => void }

/** A round photo in a form. The driver presses it to choose another one. */
export const RoundPhoto = ({ label, uri, placeholder, onPress }: Props) => (
  <Pressable role="button" aria-label={label} disabled={!onPress} onPress={() => onPress?.()}>
    {uri ? (
      <MyNetworkImage source={{ uri }} placeholder={placeholder} resizeMode="cover" style={styles.photo} />
    ) : (
      <Image source={placeholder} resizeMode="contain" style={styles.photo} />
    )}
    {onPress && <Image source={Images.ic_UploadImageIcon} resizeMode="contain" style={styles.badge} />}
  </Pressable>
)

/**
 * The radius of 44 is half of 88, which makes the circle, so change the three numbers together.
 * `end` puts the badge on the left in right-to-left languages.
 */
const styles = StyleSheet.create({
  photo: { width: 88, height: 88, borderRadius: 44, backgroundColor: Colors.BlackColor200 },
  badge: { position: 'absolute', bottom: 0, end: 0, width: SizeScale.size32, height: SizeScale.size32 },
})
