/*
 * Two small views of a vehicle record, its picture and its number plate, kept apart so that the
 * screen using them decides on the layout. Both accept a record with no fields.
 */
import { StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { VehicleRecord } from '#/net/clients/DriverProfileApi'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { textStyle } from '#/ui/textStyle'

type Props = { vehicle: VehicleRecord }

export const VehiclePicture = ({ vehicle }: Props) => (
  <MyNetworkImage
    source={{ uri: vehicle.image }}
    placeholder={Images.ic_TaxiHomeImage}
    resizeMode="contain"
    style={styles.picture}
  />
)

/**
 * `!!` turns a missing or empty plate into false, which React draws as nothing. Without it an
 * empty string would itself become a child, and React Native wants strings inside a `Text`.
 */
export const NumberPlate = ({ vehicle }: Props) =>
  !!vehicle.number_plate && <Text style={styles.plate}>{vehicle.number_plate}</Text>

const styles = StyleSheet.create({
  picture: { width: 72, height: 56 },
  plate: {
    ...textStyle('semibold', 14),
    alignSelf: 'flex-start',
    paddingHorizontal: SizeScale.size8,
    paddingVertical: SizeScale.size4,
    borderRadius: 4,
    backgroundColor: Colors.BlackColor200,
  },
})
