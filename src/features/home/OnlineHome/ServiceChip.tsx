/*
 * Draws a pill with the image and name of one service and, beneath them, a row of dots in which
 * the shown service stands out by size and colour. Image and name are looked up from the id alone;
 * the list of services matters just for the dots, and an empty list leaves them out. The chip
 * handles no presses itself, so OnlineHomeView wraps it in a Clickable.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { touchable } from '#/config/look/sizes'
import type { DriverService } from '#/core/records/driver'
import { getServiceTypeNameAndImage } from '#/rules/tripTexts'
import { textStyle } from '#/ui/textStyle'

type Props = {
  /** The service shown. */
  id: number
  /** The chip has a dot for each of these. */
  services: DriverService[]
}

/** Names the service whose panel is shown, and its place among the driver's services. */
export function ServiceChip({ id, services }: Props) {
  const { text, image } = getServiceTypeNameAndImage(id)
  // The dots follow the order of the list: for services 1, 2 and 3 with id 2, the middle one is
  // marked. An id that is not in the list marks none.
  return (
    <View style={styles.chip}>
      <View style={styles.service}>
        <Image source={image} style={styles.image} />
        <Text numberOfLines={1} style={styles.name}>
          {text}
        </Text>
      </View>
      {services.length > 0 && (
        <View style={styles.dots}>
          {services.map(({ service_type_id }) => (
            <View key={service_type_id} style={service_type_id === id ? styles.shownDot : styles.dot} />
          ))}
        </View>
      )}
    </View>
  )
}

/**
 * The row of dots has the fixed height of the larger dot, size6, and centres the smaller ones in
 * it. The minimum height equals that of the round buttons beside the chip.
 */
const styles = StyleSheet.create({
  chip: {
    minHeight: touchable(50),
    alignItems: 'center',
    justifyContent: 'center',
    gap: SizeScale.size2,
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size4,
    borderWidth: 1,
    borderColor: Colors.BlackColor400,
    borderRadius: SizeScale.size32,
    backgroundColor: Colors.Defaultwhite,
  },
  service: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size8 },
  image: { width: SizeScale.size32, height: SizeScale.size32 },
  name: textStyle('semibold', 16),
  dots: {
    height: SizeScale.size6,
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size4,
  },
  dot: {
    width: SizeScale.size4,
    height: SizeScale.size4,
    borderRadius: SizeScale.size2,
    backgroundColor: Colors.BlackColor400,
  },
  shownDot: {
    width: SizeScale.size6,
    height: SizeScale.size6,
    borderRadius: SizeScale.size3,
    backgroundColor: Colors.SecondaryColor700,
  },
})
