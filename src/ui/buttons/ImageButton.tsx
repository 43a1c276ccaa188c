import {
  type AccessibilityProps,
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  TouchableOpacity,
  type ViewStyle,
} from 'react-native'

type Props = AccessibilityProps & {
  source: ImageSourcePropType
  style?: StyleProp<ImageStyle>
  containerStyle?: StyleProp<ViewStyle>
  onPress?: () => void
}

/** A picture that can be pressed. Give it a name for screen readers with `aria-label`. */
export function ImageButton({ source, style, containerStyle, onPress, ...accessibility }: Props) {
  return (
    <TouchableOpacity role="button" {...accessibility} style={containerStyle} onPress={onPress}>
      <Image source={source} style={style} />
    </TouchableOpacity>
  )
}
