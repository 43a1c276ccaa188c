import { Image, StyleSheet, Text, type ViewStyle } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import type { DriverService } from '#/core/records/driver'
import { getServiceTypeNameAndImage } from '#/rules/tripTexts'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'

type Props = { item: DriverService; onSelected: (service: number) => void }

/** One of the services that the driver can switch to. */
export function ServiceTabIcon({ item, onSelected }: Props) {
  const { text, image } = getServiceTypeNameAndImage(item.service_type_id)
  return (
    <Clickable style={styles.tab} onPress={() => onSelected(item.service_type_id)}>
      <Image source={image} style={styles.image} />
      <Text style={styles.label}>{text}</Text>
    </Clickable>
  )
}

const styles = StyleSheet.create({
  // All services share a narrow phone, but none gets less than a thumb and its name need.
  tab: {
    flex: 1,
    minWidth: 'min-content' as ViewStyle['minWidth'],
    maxWidth: SizeScale.size86,
    alignItems: 'center',
    gap: SizeScale.size8,
  },
  image: {
    width: '100%',
    minWidth: 44,
    maxWidth: SizeScale.size70,
    height: 'auto',
    aspectRatio: 1,
  },
  label: { ...textStyle('light', 12), textAlign: 'center' },
})
