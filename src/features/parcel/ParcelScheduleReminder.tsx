/*
 * Feeds the shared reminder hook and view with the data of a scheduled parcel. The body of the
 * route is the only source for the parcel, its places and its parties, while useReminderFlags
 * decides whether the vehicle type and the price are displayed. The hook gets two callbacks: one
 * builds a job record from the body, the other acknowledges the reminder to the server.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import { STATUS_ACCEPTED, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import { ScheduleReminderView } from '#/jobs/Reminder/ScheduleReminderView'
import { useReminder, useReminderFlags } from '#/jobs/Reminder/useReminder'
import { useVehicleType } from '#/jobs/vehicleTypeNames'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { Strings } from '#/strings/Strings'
import { askVehicleType } from './parcelService'

/** Reminds the driver of a scheduled parcel whose time has come. */
export function ParcelScheduleReminder(screen: StackScreenProps<RouteParams, 'ParcelScheduleReminder'>) {
  const { body } = screen.route.params
  const { parcel = {}, driver_id, user_id, package_details } = body
  const { parcel_id = '' } = parcel
  // Without locations both places are undefined, and the optional reads in the record below then
  // leave the names and coordinates undefined instead of throwing.
  const { pickup_location: pickup, dropoff_location: dropoff } = parcel.locations ?? {}
  const { showVehicle, showPrice } = useReminderFlags()
  // React needs the same hooks in the same order at each render, so the flag changes the argument
  // instead of skipping the call.
  const vehicleType = useVehicleType(showVehicle ? parcel.vehicle_type_id : undefined, askVehicleType)
  const reminder = useReminder(screen, {
    jobId: parcel_id,
    tripType: TRIP_TYPE_PARCEL_DELIVERY,
    body,
    pickup,
    cancellations: {
      DLonUserCancel: Strings.customer_cancelled_trip,
      DLonAdminCancel: Strings.admin_cancelled_trip,
    },
    asksToClose: true,
    // Translates the reminder's body into the shape of a ParcelRecord, where the nested pickup and
    // dropoff become flat location_info fields and parcel_id becomes id. The status is set to
    // STATUS_ACCEPTED here and not read from the body.
    record: () => ({
      id: parcel_id,
      parcel_status: STATUS_ACCEPTED,
      driver_id,
      user_id,
      package_details,
      location_info: {
        pickup_location_name: pickup?.address,
        pickup_location_latitude: pickup?.latitude,
        pickup_location_longitude: pickup?.longitude,
        dropoff_location_name: dropoff?.address,
        dropoff_location_latitude: dropoff?.latitude,
        dropoff_location_longitude: dropoff?.longitude,
      },
    }),
    acknowledge() {
      // The acknowledgement names the driver, so none is sent if the body has no driver_id.
      if (driver_id) ParcelTripApi.sendACK({ driver_id, parcel_id })
    },
  })

  return (
    <ScheduleReminderView
      reminder={reminder}
      title={Strings.parcelScheduleReminder}
      titles={{ confirm: Strings.start, notice: Strings.let_s_pick_parcel }}
      number={parcel.parcel_number}
      vehicleType={showVehicle ? vehicleType : undefined}
      price={
        showPrice ? { fare: parcel.estimated_fare, mode: parcel.payment_mode || PAYMENT_CASH } : undefined
      }
    >
      <InfoRow label={Strings.package} value={package_details?.package_type ?? ''} />
    </ScheduleReminderView>
  )
}
