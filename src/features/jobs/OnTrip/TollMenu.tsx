import { useState } from 'react'
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { MapButton } from '#/ui/buttons/MapButton'

type Props = { onView: () => void; onAdd: () => void }
type ItemProps = { label: string; icon: ImageSourcePropType; onPress: () => void }

const Item = ({ label, icon, onPress }: ItemProps) => (
  <Clickable style={styles.item} onPress={onPress}>
    <Text style={styles.label}>{label}</Text>
    <Image source={icon} style={styles.icon} />
  </Clickable>
)

/** A button over the map that opens into the two things to do with tolls. */
export function TollMenu({ onView, onAdd }: Props) {
  const [isOpen, setIsOpen] = useState(false)
  const choose = (act: () => void) => () => {
    setIsOpen(false)
    act()
  }
  return (
    <>
      {isOpen && (
        <View style={styles.items}>
          <Item label={Strings.ViewTollsHeaderTitle} icon={Images.ic_ViewTollIcon} onPress={choose(onView)} />
          <Item label={Strings.AddTollTitle} icon={Images.ic_AddTollsIcon} onPress={choose(onAdd)} />
        </View>
      )}
      <MapButton
        label={Strings.tolls}
        aria-expanded={isOpen}
        icon={isOpen ? Images.ic_CloseWhiteIcon : Images.ic_MoreDefaultIcon}
        style={[styles.button, isOpen && styles.open]}
        onPress={() => setIsOpen(!isOpen)}
      />
    </>
  )
}

const styles = StyleSheet.create({
  button: { end: 16, bottom: 84 },
  open: { backgroundColor: Colors.PrimaryColor700 },
  items: { position: 'absolute', end: 16, bottom: 148, gap: SizeScale.size8 },
  item: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: SizeScale.size12,
    paddingHorizontal: SizeScale.size16,
    borderRadius: 26,
    backgroundColor: Colors.Defaultwhite,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.25)',
  },
  label: { color: Colors.BlackColor900, fontFamily: Fonts.name.semibold, fontSize: Fonts.size._17px },
  icon: { width: 24, height: 24 },
})
