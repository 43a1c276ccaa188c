// Nothing here uses this. Others may know it by this name, so keep it, but do not build on it.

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
  /** The side on which the badge is. It changes in right-to-left languages. */
  left?: boolean
  right?: boolean
  onPress?: () => void
  'aria-label'?: string
}

/** A picture to press, with a small number at the top. */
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
