/*
 * Draws the stops of a job from top to bottom, joined by a line. Pickup, way points and drop-off
 * are first put into one array with a title and a pin each, and the rows are then drawn from that
 * array alone, so its order is the order on the screen.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { listOf } from '#/base/listOf'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'

export type Places = {
  pickup_location?: string
  way_points?: readonly { address?: string }[]
  dropoff_location?: string
}

/** The stops of a job in their order. Above each address stands what kind of stop it is. */
export function NamedPlaces({ pickup_location, way_points, dropoff_location }: Places) {
  // Pickup and drop-off stand here even without an address, so that their title and pin are still
  // drawn.
  const stops = [
    { name: Strings.pickupTitle, address: pickup_location, pin: Images.ic_PickUpGreenIcon },
    ...listOf(way_points).map(({ address }) => ({
      name: Strings.checkpoints,
      address,
      pin: Images.ic_SetPinonMapIcon,
    })),
    { name: Strings.DropoffTitle, address: dropoff_location, pin: Images.ic_DropoffBlueIcon },
  ]
  return (
    <View role="list">
      {stops.map(({ name, address, pin }, index) => {
        // The last stop has nothing beneath it to be joined to. With one way point there are three
        // stops: indexes 0 and 1 get a line, index 2 does not.
        const isLinked = index < stops.length - 1
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a road may pass a place twice
          <View key={index} role="listitem" style={styles.stop}>
            <View style={styles.pins}>
              <Image source={pin} resizeMode="contain" style={styles.pin} />
              {isLinked && <View style={styles.link} />}
            </View>
            <View style={[styles.texts, isLinked && styles.linked]}>
              <Text style={styles.name}>{name}</Text>
              <Text style={styles.address}>{address}</Text>
            </View>
          </View>
        )
      })}
    </View>
  )
}

/**
 * The padding beneath the texts makes the row taller, and `link` fills the height left under the
 * pin. A gap between the rows instead would break the line.
 */
const styles = StyleSheet.create({
  stop: { flexDirection: 'row', gap: SizeScale.size12 },
  pins: { alignItems: 'center' },
  pin: { width: 24, height: 24 },
  link: { flex: 1, width: 1, backgroundColor: Colors.BlackColor300 },
  texts: { flex: 1, gap: 2 },
  linked: { paddingBottom: SizeScale.size12 },
  name: textStyle('regular', 13, Colors.BlackColor700),
  address: textStyle('medium', 16),
})
