import { Image, StatusBar, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Announcement } from '#/ui/Announcement'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'

type Props = {
  title: string
  /** The customer may have named no place. Then the header has no text. */
  address: string | undefined
  onNavigation?: () => void
  /** The colour behind the texts. */
  color?: string
}

/** Tells the driver where he has to go next, and opens an application that leads him there. */
export const StopHeader = ({ title, address, onNavigation, color = Colors.PrimaryColor700 }: Props) => (
  <View style={[styles.header, { backgroundColor: color }]}>
    <StatusBar translucent backgroundColor="transparent" barStyle="light-content" />
    <View style={styles.texts}>
      {address != null && (
        <>
          <Announcement text={address && `${title}: ${address}`} />
          <Text role="heading" style={styles.title}>
            {title}
          </Text>
          <Text numberOfLines={2} style={styles.address}>
            {address}
          </Text>
        </>
      )}
    </View>
    {onNavigation && (
      <Clickable aria-label="Navigation" style={styles.button} onPress={onNavigation}>
        <Image source={Images.ic_LocationBlackIcon} style={styles.icon} />
      </Clickable>
    )}
  </View>
)

const styles = StyleSheet.create({
  header: {
    flexGrow: 1,
    minHeight: 84 + (StatusBar.currentHeight ?? 0),
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
    paddingTop: SizeScale.size12 + (StatusBar.currentHeight ?? 0),
    paddingBottom: SizeScale.size12,
    paddingHorizontal: SizeScale.size16,
  },
  texts: { flex: 1, gap: 2 },
  title: textStyle('bold', 16, Colors.Defaultwhite),
  address: textStyle('semibold', 20, Colors.Defaultwhite),
  button: {
    // The button keeps its place when the address appears, which may take a second line.
    alignSelf: 'flex-start',
    width: 56,
    height: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 28,
    backgroundColor: Colors.Defaultwhite,
  },
  icon: { width: 28, height: 28 },
})
