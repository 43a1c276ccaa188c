/*
 * Maps the body of a parcel request to the options of the shared useDeliveryRequest hook and
 * returns that hook's result unchanged. What is particular to parcels is passed in as data or as a
 * callback.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { askVehicleType, parcelService } from '#/features/parcel/parcelService'
import { useDeliveryRequest } from '#/jobs/Delivery/useDeliveryRequest'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'

export function useParcelNewRequest(screen: StackScreenProps<RouteParams, 'ParcelNewRequest'>) {
  const { body } = screen.route.params
  const { parcel = {} } = body
  // The same id serves as the job's id and goes into the acknowledgement, so both name one parcel.
  const { parcel_id = '' } = parcel
  return useDeliveryRequest(screen, parcelService, {
    body,
    offered: parcel,
    jobId: parcel_id,
    number: parcel.parcel_number,
    config: 'parcel_config',
    isForLater: parcel.is_schedule === 'Y',
    joinedList: 'AcceptedParcelOrder',
    askVehicleType,
    acknowledge: driver_id => ParcelTripApi.sendACK({ driver_id, parcel_id }),
  })
}
