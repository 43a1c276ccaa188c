import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { Clickable } from '#/ui/buttons/Clickable'
import { ForwardArrow } from '#/ui/ForwardArrow'
import { textStyle } from '#/ui/textStyle'

type Props = {
  title?: string
  subtitle?: string
  icon?: ImageSourcePropType
  hasArrow?: boolean
  onPress: () => void
}

/** A line of a list that leads to another screen. */
export const LinkRow = ({ title, subtitle, icon, hasArrow, onPress }: Props) => (
  <Clickable style={rowStyles.row} onPress={onPress}>
    {icon && <Image source={icon} resizeMode="contain" style={rowStyles.icon} />}
    <View style={rowStyles.texts}>
      <Text numberOfLines={2} style={rowStyles.title}>
        {title}
      </Text>
      {!!subtitle && <Text style={rowStyles.subtitle}>{subtitle}</Text>}
    </View>
    {hasArrow && <ForwardArrow />}
  </Clickable>
)

/** The look of all lines in the account's lists. */
export const rowStyles = StyleSheet.create({
  row: {
    minHeight: SizeScale.size56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size16,
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size10,
    borderBottomWidth: 1,
    borderBottomColor: Colors.BlackColor200,
  },
  icon: { width: SizeScale.size24, height: SizeScale.size24 },
  portrait: { width: 40, height: 40, borderRadius: 20 },
  texts: { flex: 1, gap: SizeScale.size4 },
  title: textStyle('regular', 16),
  subtitle: textStyle('regular', 14, Colors.BlackColor700),
  // Otherwise the "+" of a phone number would stand at its end in a right-to-left layout.
  phone: { alignSelf: 'flex-start', writingDirection: 'ltr' },
})
