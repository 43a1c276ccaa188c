import dayjs from 'dayjs'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import type { ParcelRecord } from '#/app/core/records/parcel'
import { Images } from '#/config/look/Images'
import {
  DeliveryDetails,
  DeliverySummary,
  EstimateRow,
  PartyRow,
} from '#/features/jobs/Delivery/DeliveryPieces'
import { placesOf } from '#/features/jobs/Delivery/deliveryJob'
import { InfoRow } from '#/features/jobs/OnTrip/InfoRow'
import type { UpcomingService } from '#/features/jobs/Upcoming/createUpcoming'
import { UpcomingView } from '#/features/jobs/Upcoming/UpcomingView'
import { useUpcoming } from '#/features/jobs/Upcoming/useUpcoming'
import { Strings } from '#/strings/Strings'
import { parcelService } from './parcelService'

const scheduled: UpcomingService<ParcelRecord> = {
  service: parcelService,
  route: 'UpcomingParcelOnTrip',
  cancelEvents: { user: 'DLonUserCancel', admin: 'DLonAdminCancel' },
  bookedFor: ({ request_time }) => dayjs(request_time ?? null).valueOf(),
  schedule: 'parcel_schedule_config',
}

/** A scheduled parcel before its start. */
export function UpcomingParcelOnTrip({ route }: { route: { params?: RouteParams['UpcomingParcelOnTrip'] } }) {
  const upcoming = useUpcoming(scheduled, route.params)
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
            value={`#${job.parcel_number ?? ''}`}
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
