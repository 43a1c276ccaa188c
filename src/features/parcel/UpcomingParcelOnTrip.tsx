/*
 * Shows a scheduled parcel that has not started yet, using the shared screen for upcoming jobs.
 * The constant below tells useUpcoming what is particular to parcels, and the hook returns the
 * job, its status, and the distance and time for the summary. The summary, the customer and the
 * details are built here from the delivery pieces and handed to UpcomingView, which receives the
 * hook's whole result as well.
 */
import { Images } from '#/config/look/Images'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { ParcelRecord } from '#/core/records/parcel'
import { DeliveryDetails, DeliverySummary, EstimateRow, PartyRow } from '#/jobs/Delivery/DeliveryPieces'
import { placesOf } from '#/jobs/Delivery/deliveryJob'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import type { UpcomingService } from '#/jobs/Upcoming/createUpcoming'
import { UpcomingView } from '#/jobs/Upcoming/UpcomingView'
import { useUpcoming } from '#/jobs/Upcoming/useUpcoming'
import { timeOf } from '#/rules/dates'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { parcelService } from './parcelService'

/**
 * Defined outside the component, so the hook receives the same object at each render. The two
 * cancel events are the ones that parcelService uses as keys in its cancelEvents.
 */
const scheduled: UpcomingService<ParcelRecord> = {
  service: parcelService,
  route: 'UpcomingParcelOnTrip',
  cancelledBy: { user: 'DLonUserCancel', admin: 'DLonAdminCancel' },
  bookedFor: ({ request_time }) => timeOf(request_time),
}

/** A scheduled parcel before its start. */
export function UpcomingParcelOnTrip({ route }: { route: { params?: RouteParams['UpcomingParcelOnTrip'] } }) {
  const upcoming = useUpcoming(scheduled, route.params)
  // While the hook has no job, an empty one stands in, so the pieces below can read its fields.
  // The package type is then an empty text.
  const { job = {}, status, distance, time } = upcoming
  const texts = { onTheWay: Strings.WaytoParcel, waiting: Strings.WaitingforParcel }
  return (
    <UpcomingView
      {...placesOf(job)}
      upcoming={upcoming}
      summary={<DeliverySummary job={job} status={status} texts={texts} distance={distance} time={time} />}
      customer={<PartyRow job={job} status={status} />}
      details={
        <DeliveryDetails job={job} status={status} onCancelTrip={upcoming.onCancelTrip}>
          <EstimateRow job={job} cashLabel={Strings.Cash} />
          <InfoRow
            icon={Images.ic_new_trip_icon}
            label={Strings.TRIPID}
            value={jobNumber(job.parcel_number)}
          />
          <InfoRow
            icon={Images.ic_Parcel}
            label={Strings.package}
            value={job.package_details?.package_type ?? ''}
          />
        </DeliveryDetails>
      }
    />
  )
}
