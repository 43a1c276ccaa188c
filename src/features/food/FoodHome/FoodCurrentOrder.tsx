import { StyleSheet, View } from 'react-native'
import { useSelector } from 'react-redux'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { State } from '#/core/store/store'
import { TodayFigures } from '#/jobs/JobLists/ServiceHome'
import { Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import { DriverMap } from '#/ui/MyMap/DriverMap'
import { MapPolygon } from '#/ui/MyMap/MapPolygon'
import { ProgressView } from '#/ui/screen/ProgressView'
import { useFoodDashboard } from './useFoodDashboard'

/** The home of a courier: a map with his position and his service area, and a button that opens his orders. */
export function FoodCurrentOrder() {
  const { serviceAreadID, geofences, today } = useFoodDashboard()
  const isLocated = useSelector(({ session }: State) => !!session.current_location?.region)
  const showsFigures = useSelector(
    ({ session }: State) => session.company_config?.delivery_config.partner_subscription_enable === 'Y',
  )
  return (
    <View style={styles.fill}>
      <View style={styles.fill}>
        {isLocated ? (
          <DriverMap>
            <MapPolygon
              coordinates={geofences}
              strokeColor={Colors.PrimaryColor700}
              fillColor="rgba(0, 0, 0, 0.12)"
            />
          </DriverMap>
        ) : (
          <ProgressView message={Strings.GettingLocation} />
        )}
        <MapButton
          label={Strings.Orderslabel}
          icon={Images.ic_side_menu_my_schedule_ride}
          style={styles.orders}
          onPress={() => NavigationService.push('FoodOrderTabs', { serviceAreadID })}
        />
      </View>
      {showsFigures && (
        <View style={styles.figures}>
          <TodayFigures today_section={today} countLabel={Strings.TotalOrderTitle} />
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  orders: { end: 16, bottom: 40 },
  figures: { paddingTop: SizeScale.size16, paddingBottom: SizeScale.size8 },
})
