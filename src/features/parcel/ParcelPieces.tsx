/*
 * Holds the parts that the parcel screens share: the sender's notes, the size panel and the button
 * that toggles it. A screen first asks hasSize, and only then renders PackageSize, which takes
 * details that are defined. None of the parts keeps state itself, so whether the panel is open is
 * up to the screen.
 */
import { StyleSheet, Text, View } from 'react-native'
import { isOn } from '#/config/codes/isOn'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { PackageDetails } from '#/core/records/delivery'
import { Strings } from '#/strings/Strings'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { ReadMore } from '#/ui/ReadMore'
import { textStyle } from '#/ui/textStyle'

/**
 * A true result also narrows the type, which lets callers pass the details on to PackageSize
 * without a further check for undefined.
 */
export const hasSize = (details: PackageDetails | undefined): details is PackageDetails =>
  isOn(details?.is_box_measurement)

/**
 * Only null, undefined and an empty string count as missing. A value of 0 is shown with its unit,
 * which a plain truthiness test would turn into the text for a missing value.
 */
const measure = (value: Numeric | undefined, unit: string) =>
  value == null || value === '' ? Strings.notAvailable : `${value} ${unit}`

/** How large and how heavy a parcel is. */
export function PackageSize({ details }: { details: PackageDetails }) {
  // The weight is in kilograms if weight_unit is 1 or '1'. With any other value, or none, it is
  // labelled in pounds.
  const { image, length, height, width, weight, weight_unit } = details
  const columns = [
    [Strings.length, measure(length, Strings.cm)],
    [Strings.height, measure(height, Strings.cm)],
    [Strings.width, measure(width, Strings.cm)],
    [Strings.weight, measure(weight, Number(weight_unit) === 1 ? Strings.kg : Strings.pound)],
  ]
  // The labels double as React keys, so the four texts have to differ from each other in every
  // language.
  return (
    <View style={styles.row}>
      <MyNetworkImage
        source={{ uri: image ?? '' }}
        placeholder={Images.ic_parcel_icon}
        style={styles.picture}
      />
      {columns.map(([label, value]) => (
        <View key={label} style={styles.column}>
          <Text style={styles.label}>{label}</Text>
          <Text style={styles.value}>{value}</Text>
        </View>
      ))}
    </View>
  )
}

/** The button that shows and hides the size of the parcel. */
export const SizeButton = ({ isOpen, onPress }: { isOpen: boolean; onPress: () => void }) => (
  <ImageButton
    aria-label={Strings.packageType}
    aria-expanded={isOpen}
    source={Images.ic_InfoBlueIcon}
    style={styles.info}
    containerStyle={styles.infoTouch}
    onPress={onPress}
  />
)

/** The sender's notes for the driver. The way to a door may take more than a few lines, so the text can be opened. */
export const SenderNotes = ({ notes }: { notes: string | undefined }) =>
  !!notes && (
    <ReadMore numberOfLines={3} style={styles.notes}>
      {[Strings.Notes, notes].join(' : ')}
    </ReadMore>
  )

/**
 * With its padding the info button measures 20 + 12 + 12 = 44 each way. The negative margins take
 * back all 24 of the added height and 16 of the added width, so it fills only 20 by 28 in the
 * layout and does not make its row taller.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size4 },
  picture: { width: 50, height: 50, borderRadius: 25 },
  column: { flex: 1, gap: 2 },
  label: { ...textStyle('regular', 14, Colors.BlackColor700), textAlign: 'center' },
  value: { ...textStyle('semibold', 14), textAlign: 'center' },
  info: { width: 20, height: 20 },
  // The touchable area is larger than the icon.
  infoTouch: { padding: 12, marginVertical: -12, marginHorizontal: -8 },
  notes: textStyle('bold', 17),
})
