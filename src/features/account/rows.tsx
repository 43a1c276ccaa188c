import { I18nManager, Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'

/** A grey band that names what follows. */
export const SectionTitle = ({ title }: { title?: string }) => (
  <Text role="heading" aria-level={2} style={styles.section}>
    {title}
  </Text>
)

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
    {hasArrow && (
      <Image source={Images.ic_RightBlackArriw} style={I18nManager.getConstants().isRTL && styles.mirrored} />
    )}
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
  // Else the "+" of a phone number comes last in a right-to-left layout.
  phone: { alignSelf: 'flex-start', writingDirection: 'ltr' },
})

const styles = StyleSheet.create({
  section: {
    ...textStyle('semibold', 14, Colors.BlackColor700),
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size12,
    backgroundColor: Colors.BlackColor100,
  },
  mirrored: { transform: [{ scaleX: -1 }] },
})
