/*
 * Lists the driver's services as rows, each of which opens `SelectServiceType` with the id of its
 * service. Without a service left after filtering, a message takes the place of the rows. The ids
 * are strings from `getServices` on, and become numbers again only to find the picture.
 */
import { useState } from 'react'
import { Image, StyleSheet, Text } from 'react-native'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import { getDriverServiceTypes } from '#/rules/driverServices'
import { getServiceTypeNameAndImage, getTripsValidation } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { ForwardArrow } from '#/ui/ForwardArrow'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { NoDataView } from '#/ui/screen/NoDataView'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { rowStyles } from './rowStyles'

/**
 * The filter has to run before `map(String)`: its comparison is strict and needs the ids in the
 * type in which they come.
 */
const getServices = () =>
  getDriverServiceTypes()
    .filter(service => service !== TRIP_TYPE_FOOD_DELIVERY)
    .map(String)

/** The services for which the driver can choose his vehicle types. */
export function SwitchServiceType() {
  // `getServices` is passed and not called, so React runs it only for the first render. A change
  // of services shows when the screen is opened anew.
  const [services] = useState(getServices)
  return (
    <MainContainer header={backHeader(Strings.SwitchServiceType)}>
      {services.length === 0 ? (
        <NoDataView message={Strings.no_service_type_found} />
      ) : (
        <ScrollContainer>
          {services.map(service_type_id => (
            <Clickable
              key={service_type_id}
              style={[rowStyles.row, { height: SizeScale.size80 }]}
              onPress={() => NavigationService.push('SelectServiceType', { service_type_id })}
            >
              <Image
                source={getServiceTypeNameAndImage(Number(service_type_id)).image}
                style={styles.picture}
              />
              <Text style={rowStyles.title}>{getTripsValidation(service_type_id)}</Text>
              <ForwardArrow />
            </Clickable>
          ))}
        </ScrollContainer>
      )}
    </MainContainer>
  )
}

/**
 * One fixed size for the pictures lets the titles of all rows start at the same place.
 */
const styles = StyleSheet.create({
  picture: { width: SizeScale.size48, height: SizeScale.size48 },
})
