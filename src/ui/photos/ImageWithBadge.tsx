// Others know this by its name: keep it, but build nothing on it.

import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  Text,
  View,
} from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Clickable } from '#/ui/buttons/Clickable'

type Props = {
  image: ImageSourcePropType
  imageStyle?: StyleProp<ImageStyle>
  badge?: string | number
  color?: string
  /** The badge's edge; mirrored in a right-to-left layout. */
  left?: boolean
  right?: boolean
  onPress?: () => void
  'aria-label'?: string
}

/** An icon to press, with a small count at its top. */
export const ImageWithBadge = ({ image, imageStyle, badge, color, left, right, ...press }: Props) => (
  <Clickable {...press}>
    <Image source={image} resizeMode="contain" style={imageStyle} />
    {!!badge && (
      <View
        style={[
          styles.badge,
          { backgroundColor: color ?? Colors.RedColor500 },
          left && { start: 0 },
          right && { end: 0 },
        ]}
      >
        <Text style={styles.count}>{badge}</Text>
      </View>
    )}
  </Clickable>
)

const styles = StyleSheet.create({
  badge: { position: 'absolute', top: 0, width: 16, height: 16, borderRadius: 8, justifyContent: 'center' },
  count: { color: Colors.Defaultwhite, fontSize: 8, textAlign: 'center' },
})
