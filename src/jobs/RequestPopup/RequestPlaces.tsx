import { type ReactNode, useState } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import type { Coordinates } from '#/base/geo'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { RequestedPlace } from '#/core/records/job'
import { Clickable } from '#/ui/buttons/Clickable'
import { useIsHalf } from '#/ui/screen/useIsTurned'
import { textStyle } from '#/ui/textStyle'
import { PickupMap } from './PickupMap'

type Props = {
  pickup?: RequestedPlace
  /** The road to the pickup. */
  path?: readonly Coordinates[]
  /** The addresses, which show while the map does not. */
  children: ReactNode
}

/** Shows the way to the pickup on a map, or the job's addresses. The driver can switch between them. */
export function RequestPlaces({ pickup, path, children }: Props) {
  const isHalf = useIsHalf()
  const [choice, setChoice] = useState<boolean>()
  const showMap = choice ?? (EditionConfig.showMapOnNewRequest && !isHalf)
  return (
    <View style={styles.places}>
      {showMap ? (
        <>
          <View style={styles.map}>
            <PickupMap pickup={pickup} path={path} />
          </View>
          {!!pickup?.address && (
            <Text numberOfLines={2} style={styles.pickup}>
              {pickup.address}
            </Text>
          )}
        </>
      ) : (
        <View style={styles.list}>{children}</View>
      )}
      <Clickable
        role="switch"
        aria-label="Map"
        aria-checked={showMap}
        onDoublePressDelay={300}
        style={[styles.toggle, { backgroundColor: showMap ? Colors.Defaultwhite : Colors.PrimaryColor700 }]}
        onPress={() => setChoice(!showMap)}
      >
        <Image
          source={Images.ic_pick_up_marker}
          style={[styles.icon, { tintColor: showMap ? Colors.PrimaryColor700 : Colors.Defaultwhite }]}
        />
      </Clickable>
    </View>
  )
}

const styles = StyleSheet.create({
  places: { flexGrow: 1 },
  // On a small screen the map makes room for the texts, but not for the pin, the car and some road between them.
  map: { flexGrow: 1, minHeight: 116 },
  list: { padding: SizeScale.size16, paddingEnd: 76 },
  pickup: {
    paddingHorizontal: SizeScale.size16,
    paddingTop: SizeScale.size12,
    ...textStyle('semibold', 20, Colors.Defaultblack),
  },
  toggle: {
    position: 'absolute',
    top: 12,
    end: 12,
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 24,
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.4)',
  },
  icon: { width: 28, height: 28 },
})
