/*
 * Lays out one row of a list, with an icon, a name, an optional address and room for an extra
 * button. The suggestion row only maps the fields of a found place onto that layout.
 */
import type { ReactNode } from 'react'
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { PlaceSuggestion } from '#/live/location/LocationService'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'

type Props = {
  icon: ImageSourcePropType
  name: string
  /**
   * May be absent or empty; then no line is drawn. The double negation matters, as React Native
   * does not accept a bare string, even an empty one, directly inside a View.
   */
  address?: string
  /**
   * Covers icon and texts only. The children lie beside the pressable part, so pressing them does
   * not set this off.
   */
  onPress: () => void
  /** A separate button at the end of the row. */
  children?: ReactNode
}

/** A row in a list: a place, or a way to find one. */
export const PlaceRow = ({ icon, name, address, onPress, children }: Props) => (
  <View style={styles.row}>
    <Clickable style={styles.place} onPress={onPress}>
      <Image source={icon} resizeMode="contain" style={styles.icon} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        {!!address && <Text style={styles.address}>{address}</Text>}
      </View>
    </Clickable>
    {children}
  </View>
)

/**
 * The handler receives the whole suggestion, so a list can share one function among its rows.
 */
type SuggestionProps = { item: PlaceSuggestion; onPress: (item: PlaceSuggestion) => void }

export const PlaceSuggestionRow = ({ item, onPress }: SuggestionProps) => (
  <PlaceRow
    icon={Images.ic_PickUpGreenIcon}
    name={item.primary_text}
    address={item.full_text}
    onPress={() => onPress(item)}
  />
)

/**
 * The pressable part takes the free width and pushes the children to the end. Its height is a
 * minimum, because a long address may wrap while the name is cut to one line.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: Colors.BlackColor200,
  },
  place: {
    flex: 1,
    minHeight: SizeScale.size56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size16,
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size12,
  },
  icon: { width: 24, height: 24 },
  texts: { flex: 1, gap: 2 },
  name: textStyle('medium', 16),
  address: textStyle('regular', 14, Colors.BlackColor700),
})
