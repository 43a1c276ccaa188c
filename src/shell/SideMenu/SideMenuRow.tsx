/*
 * Draws one row of the menu with its icon and title. The sign-out row is disabled while the driver
 * is online, and a small mark beside it then takes the presses and calls the handler that the item
 * brings along.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { touchable } from '#/config/look/sizes'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { ImageButton } from '#/ui/buttons/ImageButton'
import type { MenuItem } from './MenuItem'

/**
 * This onPress belongs to the row itself. The one inside item belongs to the mark.
 */
type Props = { item: MenuItem; isOnline: boolean; onPress: () => void }

export function SideMenuRow({ item, isOnline, onPress }: Props) {
  // Both conditions are needed: "Logout" is disabled online and enabled offline, while "Home" is
  // enabled in both cases. isLogout may be absent, so it is turned into a boolean first.
  const isDisabled = !!item.isLogout && isOnline
  return (
    <View style={styles.row}>
      <Clickable
        disabled={isDisabled}
        style={[styles.touchable, !isDisabled && styles.whole]}
        onPress={onPress}
      >
        <Image source={item.image} style={[styles.icon, !!item.tintColor && { tintColor: item.tintColor }]} />
        <Text style={[styles.title, isDisabled && styles.disabled]}>{item.title}</Text>
      </Clickable>
      {isDisabled && (
        <ImageButton
          aria-label={Strings.alert}
          source={Images.ic_InfoBlueIcon}
          style={styles.mark}
          containerStyle={styles.markArea}
          onPress={item.onPress}
        />
      )}
    </View>
  )
}

/**
 * An enabled row stretches over the whole width through whole. A disabled one keeps the width of
 * its content, so the mark stands right beside the title. The mark is 15 wide, but its area is at
 * least 44, which is easier to hit.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', height: touchable(50) },
  touchable: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size20,
    paddingStart: SizeScale.size20,
  },
  whole: { flexGrow: 1 },
  icon: { width: 24, height: 24 },
  title: { color: Colors.BlackColor900, fontFamily: Fonts.name.medium, fontSize: Fonts.size._17px },
  disabled: { color: Colors.editTextUnderlineColor },
  markArea: { minWidth: 44, alignItems: 'center', justifyContent: 'center' },
  mark: { width: 15, height: 15, tintColor: Colors.LightBlueColor500 },
})
