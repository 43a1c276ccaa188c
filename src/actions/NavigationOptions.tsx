import { Image, StyleSheet, Text, View } from 'react-native'
import { openGoogleMap, openWaze, unableToOpen } from '#/actions/navigationApps'
import type { Degrees } from '#/base/geo'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { keepAsker } from '#/core/navigation/asker'
import { device } from '#/platform/device'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { textStyle } from '#/ui/textStyle'

type Props = {
  lat: Degrees
  lng: Degrees
  /** Stops on the way. */
  wayPoints?: readonly { latitude: Degrees; longitude: Degrees }[]
  /** Why the driver is asked again. */
  note?: string
  /** Called with the index of the application that the driver has pressed. */
  onPressItem?: (index: number) => void
}

const applications = [
  {
    name: 'Google Maps',
    image: Images.ic_nav_google_map,
    open: ({ lat, lng, wayPoints }: Props) => openGoogleMap(lat, lng, false, wayPoints),
  },
  {
    name: 'Waze Maps',
    image: Images.ic_nav_waze,
    open: ({ lat, lng, wayPoints }: Props) => openWaze(lat, lng, wayPoints),
  },
]

/** Shows the choice of a navigation application in the bottom dialog. */
export const offerNavigation = (place: Props): void =>
  void BottomAlertDialog.show({ cancelable: true, extraView: <NavigationOptions {...place} /> })

/**
 * Opens the chosen application. If an iPhone does not have Waze, the driver may want Google Maps. But that opens only in
 * a touch, so he is asked again. The reason stands in the question, because the toast would cover it.
 */
async function lead(place: Props, open: (place: Props) => Promise<unknown>): Promise<void> {
  const hasOpened = await keepAsker(open(place))
  if (hasOpened !== false || !device.isIOS) return
  const note = unableToOpen('Waze')
  Snackbar.hide(note)
  offerNavigation({ ...place, note })
}

/** Lets the driver choose the navigation application that leads him to a place. */
export function NavigationOptions(props: Props) {
  return (
    <View style={styles.panel}>
      <Text role="heading" style={styles.heading}>
        {Strings.select_navigation_tool}
      </Text>
      {!!props.note && <Text style={styles.note}>{props.note}</Text>}
      {applications.map(({ name, image, open }, index) => (
        <Clickable
          key={name}
          aria-label={name}
          style={styles.row}
          onPress={() => {
            BottomAlertDialog.hide()
            props.onPressItem?.(index)
            lead(props, open)
          }}
        >
          <Image source={image} style={styles.image} />
          <Text style={styles.name}>{name}</Text>
        </Clickable>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  panel: { alignSelf: 'stretch', padding: SizeScale.size24, backgroundColor: Colors.Defaultwhite },
  heading: {
    marginBottom: SizeScale.size8,
    ...textStyle('semibold', 20, Colors.Defaultblack),
  },
  note: textStyle('medium', 15, Colors.RedColor700),
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size16,
    paddingVertical: SizeScale.size12,
  },
  image: { width: SizeScale.size50, height: SizeScale.size50 },
  name: { color: Colors.Defaultblack, fontFamily: Fonts.name.medium, fontSize: Fonts.size._18px },
})
