/*
 * Shows the list that `useSelectServiceType` loads for the service in the route, or a message if
 * it is empty. A press on a switch goes back to the hook as the row's index. The hook changes its
 * list at once, sends all types that are on, and restores the old list if the request fails.
 */
import { StyleSheet, Text, View } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { rowStyles } from '#/features/home/SwitchServiceType/rowStyles'
import type { OfferedVehicleType } from '#/net/clients/DriverVehicleApi'
import { Strings } from '#/strings/Strings'
import { Toggle } from '#/ui/choices/Toggle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { NoDataView } from '#/ui/screen/NoDataView'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { useSelectServiceType } from './useSelectServiceType'

type Props = { route: { params: RouteParams['SelectServiceType'] } }

/**
 * A default type shows its title alone, whatever its `is_active` says. For the others anything but
 * 'Y' counts as off.
 */
const TypeRow = ({ type, onToggle }: { type: OfferedVehicleType; onToggle: () => void }) => (
  <View style={[rowStyles.row, styles.row]}>
    <Text style={rowStyles.title}>{type.title}</Text>
    {type.is_default !== 'Y' && (
      <Toggle label={type.title} isOn={type.is_active === 'Y'} onToggle={onToggle} />
    )}
  </View>
)

/** The vehicle types of one service. The driver's default type cannot be switched off. */
export function SelectServiceType({ route }: Props) {
  // Draw the rows from `vehicleTypeList`, not from `loaded.data`: it holds a change before the
  // server has answered, and `onToogleSwitch` takes an index into this very list.
  const { loaded, vehicleTypeList, onToogleSwitch } = useSelectServiceType(route.params.service_type_id)
  return (
    <MainContainer header={backHeader(Strings.SwitchServiceType)}>
      <WhenLoaded loaded={loaded}>
        {() =>
          vehicleTypeList.length === 0 ? (
            <NoDataView message={Strings.no_vehicle_found} />
          ) : (
            <ScrollContainer>
              {vehicleTypeList.map((type, index) => (
                <TypeRow key={type.vehicle_type_id} type={type} onToggle={() => onToogleSwitch(index)} />
              ))}
            </ScrollContainer>
          )
        }
      </WhenLoaded>
    </MainContainer>
  )
}

/**
 * The fixed height keeps a row without a switch as high as the others.
 */
const styles = StyleSheet.create({ row: { height: SizeScale.size56 } })
