import type { ReactNode } from 'react'
import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  StatusBar,
  type StyleProp,
  StyleSheet,
  Text,
  View,
} from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { Clickable } from '#/ui/buttons/Clickable'
import { Icon, type IconName } from '#/ui/Icon'
import { mirrored } from '#/ui/mirrored'

/** A button or view in the header. It shows the first of `icon`, `image`, `text` and `view` that is given. */
export type ToolbarOption = {
  icon?: IconName
  image?: ImageSourcePropType
  /**
   * Added to the image's style. A `transform` in here replaces the one that mirrors the image in right-to-left languages.
   */
  imageStyle?: StyleProp<ImageStyle>
  text?: string
  view?: { render: () => ReactNode }
  color?: string
  onPress?: () => void
  /** The name of an icon or image, for screen readers. */
  label?: string
}

export type ToolbarHeader = {
  title?: string
  /** Shown in the middle if there is no title. */
  image?: ImageSourcePropType
  titleColor?: string
  backgroundColor?: string
  /** Makes the text and the icons in the phone's status bar light. */
  light?: boolean
  left?: ToolbarOption
  right?: ToolbarOption[]
}

function OptionContent({ icon, image, imageStyle, text, color }: ToolbarOption) {
  if (icon) return <Icon name={icon} size={24} color={color ?? Colors.BlackColor200} />
  if (image) return <Image source={image} resizeMode="contain" style={[mirrored(), imageStyle]} />
  return <Text style={[styles.text, { color: color ?? Colors.Defaultwhite }]}>{text}</Text>
}

function Option({ option }: { option: ToolbarOption }) {
  const { icon, image, text, view, label, onPress } = option
  if (!icon && !image && !text) return view?.render()
  return (
    <Clickable aria-label={label} style={styles.option} onPress={onPress}>
      <OptionContent {...option} />
    </Clickable>
  )
}

function Middle({ title, image, titleColor }: ToolbarHeader) {
  if (title) {
    return (
      <Text
        role="heading"
        numberOfLines={2}
        style={[styles.title, { color: titleColor ?? Colors.Defaultwhite }]}
      >
        {title}
      </Text>
    )
  }
  if (!image) return null
  return <Image source={image} resizeMode="contain" style={[styles.image, { tintColor: titleColor }]} />
}

/** The header of a screen. */
export function Toolbar({
  backgroundColor = Colors.PrimaryColor700,
  light = false,
  left,
  right,
  ...middle
}: ToolbarHeader) {
  return (
    <View style={[styles.bar, { backgroundColor }]}>
      <StatusBar
        translucent
        backgroundColor={backgroundColor}
        barStyle={light ? 'light-content' : 'dark-content'}
      />
      <View style={styles.start}>{left && <Option option={{ label: 'Back', ...left }} />}</View>
      <View style={styles.middle}>
        <Middle {...middle} />
      </View>
      <View style={styles.end}>
        {right?.map((option, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the place in the header is what tells options apart
          <Option key={index} option={option} />
        ))}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    minHeight: SizeScale.size56 + (StatusBar.currentHeight ?? 0),
    flexDirection: 'row',
    alignItems: 'center',
    paddingTop: StatusBar.currentHeight ?? 0,
    paddingHorizontal: SizeScale.size4,
  },
  start: { minWidth: '20%', flexDirection: 'row' },
  middle: { flex: 1, alignItems: 'center' },
  end: { minWidth: '20%', flexDirection: 'row', justifyContent: 'flex-end' },
  option: {
    minWidth: 44,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    padding: SizeScale.size8,
  },
  text: { fontFamily: Fonts.name.bold, fontSize: Fonts.size._18px },
  title: { fontFamily: Fonts.name.medium, fontSize: Fonts.size._17px, textAlign: 'center' },
  image: { width: SizeScale.size60, height: SizeScale.size60 },
})
