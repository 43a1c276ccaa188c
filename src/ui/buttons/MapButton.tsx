import {
  Image,
  type ImageSourcePropType,
  type StyleProp,
  StyleSheet,
  Text,
  type ViewStyle,
} from 'react-native'
import { Colors } from '#/config/look/Colors'
import { PopupMenu, type PopupMenuProps } from '#/ui/choices/PopupMenu'
import { textStyle } from '#/ui/textStyle'
import { Clickable } from './Clickable'

type Props = {
  label: string
  icon: ImageSourcePropType
  /** Colours the icon. Needed if the icon itself is white. */
  iconColor?: string
  /** A text beneath the icon, for a button that the driver must find at once. */
  caption?: string
  /** The position of the button, and its colour if that is not white. */
  style: StyleProp<ViewStyle>
  checkInternet?: boolean
  'aria-expanded'?: boolean
  onPress: () => void
}

/** A round button on the map. */
export const MapButton = ({ label, icon, iconColor, caption, style, ...props }: Props) => (
  <Clickable {...props} aria-label={label} style={[styles.button, style]}>
    <Image source={icon} style={[styles.icon, !!iconColor && { tintColor: iconColor }]} />
    {caption && <Text style={styles.caption}>{caption}</Text>}
  </Clickable>
)

type MenuProps = Omit<PopupMenuProps, 'children'> & Pick<Props, 'icon' | 'style'>

/** The same, if it opens a menu. */
export const MapPopupMenu = ({ icon, style, ...props }: MenuProps) => (
  <PopupMenu {...props} style={[styles.button, style]}>
    <Image source={icon} style={styles.icon} />
  </PopupMenu>
)

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    width: 55,
    height: 55,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.BlackColor400,
    borderRadius: 28,
    backgroundColor: Colors.Defaultwhite,
  },
  icon: { width: 24, height: 24 },
  caption: textStyle('bold', 12, Colors.RedColor900),
})
