/*
 * Shows the driver's personal details and his vehicle under two tabs. The vehicle tab loads its
 * own data, so the screen itself holds no state and a failed load of the vehicle is dealt with
 * inside that tab.
 */
import { StyleSheet, Text, View } from 'react-native'
import { rowStyles } from '#/features/account/rows'
import { Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { MyTabs } from '#/ui/screen/MyTabs'
import { useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { PersonalInfo } from './PersonalInfo'
import { loadVehicle } from './usePersonalInfo'
import { NumberPlate, VehiclePicture } from './vehicleParts'

/**
 * Calling the hook inside the JSX keeps to React's rules, because it runs at each render and under
 * no condition.
 */
const VehicleTab = () => (
  <WhenLoaded loaded={useLoaded(loadVehicle)}>
    {vehicle => (
      <View style={rowStyles.row}>
        <View style={rowStyles.texts}>
          <Text style={styles.brand}>{vehicle.brand_name}</Text>
          <Text style={rowStyles.title}>{vehicle.model_name}</Text>
          <Text style={rowStyles.subtitle}>{vehicle.vehicle_type_name}</Text>
          <NumberPlate vehicle={vehicle} />
        </View>
        <VehiclePicture vehicle={vehicle} />
      </View>
    )}
  </WhenLoaded>
)

/**
 * The array stands outside the component so that it stays the same at each render. A tab component
 * created during a render would be a new type each time, and React would mount it again and lose
 * its state.
 */
const tabs = [
  { name: 'PERSONAL', component: PersonalInfo },
  { name: 'VEHICLE', component: VehicleTab },
]

/** The driver and his vehicle under two tabs. */
export const MyProfileMain = () => (
  <MainContainer isWide header={backHeader(Strings.myprofile)}>
    <MyTabs tabs={tabs} />
  </MainContainer>
)

const styles = StyleSheet.create({ brand: textStyle('semibold', 22) })
