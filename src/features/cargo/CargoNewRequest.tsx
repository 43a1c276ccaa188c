import type { StackScreenProps } from '@react-navigation/stack'
import { STATUS_ACCEPTED } from '#/config/codes/Constants'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { DeliveryRequestView } from '#/jobs/Delivery/DeliveryRequestView'
import { useDeliveryRequest } from '#/jobs/Delivery/useDeliveryRequest'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import { openJobList } from '#/live/inHand/returnToWork'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { Strings } from '#/strings/Strings'
import { cargoService } from './cargoService'

/** A cargo job that waits for the driver's yes or no. */
export function CargoNewRequest(screen: StackScreenProps<RouteParams, 'CargoNewRequest'>) {
  const { body } = screen.route.params
  const { cargo = {}, package_details } = body
  const { cargo_id = '' } = cargo
  const isForLater = cargo.is_schedule === 'Y'
  const request = useDeliveryRequest(screen, cargoService, {
    body,
    offered: cargo,
    jobId: cargo_id,
    config: 'cargo_config',
    refusesCancelled: true,
    isListed: isForLater && Number(cargo.status) !== STATUS_ACCEPTED,
    goToList: () => openJobList(),
    acknowledge: driver_id => CargoTripApi.sendACK({ driver_id, cargo_id }),
  })
  return (
    <DeliveryRequestView
      title={isForLater ? Strings.NewCargoRequsetScheduleHeaderTitle : Strings.NewCargoRequsetHeaderTitle}
      number={cargo.cargo_number}
      request={request}
    >
      <InfoRow label={Strings.package} value={package_details?.package_type ?? ''} />
    </DeliveryRequestView>
  )
}
