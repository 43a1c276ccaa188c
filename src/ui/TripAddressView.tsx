import {
  Image,
  type ImageURISource,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
} from 'react-native'
import { listOf } from '#/base/listOf'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { textStyle } from './textStyle'

type Props = {
  fromAddress?: string
  /** Empty if the job has no drop-off, or if the company hides it in requests. */
  toAddress?: string
  wayPoints?: readonly { address?: string }[]
  /** Added to the usual style of the addresses. */
  textStyle?: StyleProp<TextStyle>
}

type PlaceProps = { marker: ImageURISource; address?: string; isLinked?: boolean } & Pick<Props, 'textStyle'>

const Place = ({ marker, address, isLinked, textStyle }: PlaceProps) => (
  <View role="listitem" style={styles.place}>
    <View style={styles.markerColumn}>
      <Image source={marker} resizeMode="contain" style={styles.marker} />
      {isLinked && <View style={styles.link} />}
    </View>
    <Text numberOfLines={2} style={[styles.address, textStyle]}>
      {address}
    </Text>
  </View>
)

/**
 * The addresses of a job, from the pickup to the drop-off. The blue pin at the pickup and the green one at the drop-off
 * are intended, although it is the other way round everywhere else.
 */
export function TripAddressView({ fromAddress, toAddress, wayPoints, textStyle }: Props) {
  const common = { isLinked: !!toAddress, textStyle }
  return (
    <View role="list">
      <Place {...common} marker={Images.ic_DropoffBlueIcon} address={fromAddress} />
      {listOf(wayPoints).map(({ address }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a road may pass a place twice
        <Place key={index} {...common} marker={Images.ic_SetPinonMapIcon} address={address} />
      ))}
      {!!toAddress && <Place marker={Images.ic_PickUpGreenIcon} address={toAddress} textStyle={textStyle} />}
    </View>
  )
}

const styles = StyleSheet.create({
  place: { flexDirection: 'row', gap: SizeScale.size12 },
  markerColumn: { width: 24, minHeight: 48, alignItems: 'center' },
  marker: { width: 24, height: 24 },
  link: { flex: 1, width: 1, backgroundColor: Colors.BlackColor200 },
  address: {
    flex: 1,
    // As high as its lines. If it filled the row, the top of a third line would show beneath the two.
    alignSelf: 'flex-start',
    marginBottom: SizeScale.size12,
    ...textStyle('regular', 16, Colors.BlackColor600),
    // Drops blanks at the beginning of a line, which would shift it.
    whiteSpace: 'pre-line',
  } as TextStyle,
})
