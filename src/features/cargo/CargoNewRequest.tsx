/*
 * Draws the request screen for one cargo job from the `body` in its route parameters. The booking
 * flag and the status in that body, together with the list of due jobs, decide whether the job is
 * passed to `useDeliveryRequest` as one for later. The hook's result goes into
 * `DeliveryRequestView`, and the package type is added as a row of its own.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import { useSelector } from 'react-redux'
import { STATUS_ACCEPTED, TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { isSameJob } from '#/core/store/jobNames'
import { DeliveryRequestView } from '#/jobs/Delivery/DeliveryRequestView'
import { useDeliveryRequest } from '#/jobs/Delivery/useDeliveryRequest'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import { dueJobs } from '#/live/inHand/listedJobs'
import { readLists } from '#/live/inHand/readLists'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { Strings } from '#/strings/Strings'
import { cargoService } from './cargoService'

/** The request for a cargo job, which the driver accepts or refuses. */
export function CargoNewRequest(screen: StackScreenProps<RouteParams, 'CargoNewRequest'>) {
  const { body } = screen.route.params
  const { cargo = {}, package_details } = body
  const { cargo_id = '' } = cargo
  const isForLater = cargo.is_schedule === 'Y'
  // A missing status becomes `NaN`, which equals no status, so such a job does not count as
  // accepted.
  const isHis = Number(cargo.status) === STATUS_ACCEPTED
  const isDue = useSelector(() =>
    dueJobs().some(job => isSameJob(job, { id: cargo_id, type: TRIP_TYPE_CARGO })),
  )
  // A booking stops being "for later" once it is both accepted by him and due. The title still
  // calls it scheduled, because it tests `is_schedule` alone.
  const request = useDeliveryRequest(screen, cargoService, {
    body,
    offered: cargo,
    jobId: cargo_id,
    number: cargo.cargo_number,
    config: 'cargo_config',
    refusesCancelled: true,
    isForLater: isForLater && !(isHis && isDue),
    joinedList: 'AcceptedCargoOrder',
    acknowledge(driver_id) {
      CargoTripApi.sendACK({ driver_id, cargo_id })
      // The request does not say for which time the job is booked, so the list of bookings is loaded.
      if (isForLater && isHis) readLists({ active: { type: TRIP_TYPE_CARGO } })
    },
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
