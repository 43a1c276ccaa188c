/*
 * Joins a scheduled trip from the route to the shared reminder. The company's flags decide whether
 * vehicle and price may be shown, `useReminder` gets the ids, the cancellation texts and a way to
 * build the record, and `ScheduleReminderView` draws the reminder that comes back. The trip's
 * notes go in as a child, and only if there are any.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import { StyleSheet, Text } from 'react-native'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { ScheduleReminderView } from '#/jobs/Reminder/ScheduleReminderView'
import { useReminder, useReminderFlags } from '#/jobs/Reminder/useReminder'
import { toTripRecord } from '#/jobs/Ride/toTripRecord'
import { useVehicleType } from '#/jobs/vehicleTypeNames'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'

/** Reminds the driver of a scheduled taxi trip whose time has come. */
export function ScheduleReminder(screen: StackScreenProps<RouteParams, 'ScheduleReminder'>) {
  const { body } = screen.route.params
  // A body without a trip gives an empty object, so each read below yields undefined instead of
  // throwing. The job's id is then ''.
  const { trip = {} } = body
  const { showVehicle, showPrice } = useReminderFlags()
  // A hook must run on every render, so the flag changes its argument and not whether it is
  // called.
  const vehicleType = useVehicleType(showVehicle ? trip.vehicle_type_id : undefined)
  const reminder = useReminder(screen, {
    jobId: trip.trip_id ?? '',
    tripType: TRIP_TYPE_NORMAL,
    body,
    pickup: trip.locations?.pickup_location,
    cancellations: { onUserCancel: Strings.user_cancelled_trip, onAdminCancel: Strings.admin_cancelled_trip },
    // A function, so the record is built only when it is asked for, with the vehicle type of that
    // render.
    record: () => toTripRecord(body, TRIP_TYPE_NORMAL, vehicleType),
  })

  return (
    <ScheduleReminderView
      reminder={reminder}
      title={Strings.taxiScheduleReminder}
      hasCross
      titles={{ confirm: Strings.btnOkay, notice: Strings.let_s_pick_passenger }}
      number={trip.trip_number}
      vehicleType={showVehicle ? vehicleType : undefined}
      price={showPrice ? { fare: trip.estimated_fare, mode: trip.payment_mode } : undefined}
    >
      {!!trip.notes && <Text style={styles.notes}>Notes: {trip.notes}</Text>}
    </ScheduleReminderView>
  )
}

const styles = StyleSheet.create({ notes: textStyle('medium', 16, Colors.BlackColor800) })
