/*
 * Shows the rentals that the driver has taken. The server's bookings and the waiting jobs of the
 * rental type are joined into one source, and both must give rows of the same shape, since one row
 * component draws them. A press on either kind of card opens the same trip screen with the whole
 * row as its parameter. The list names three events to reload on, and the list of open rentals
 * posts the first of them when a scheduled rental is taken.
 */
import { RENTAL_FARE_TYPE_DAILY, RENTAL_FARE_TYPE_HOURLY, TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RentalScheduledJob } from '#/core/records/rental'
import { recordOf } from '#/features/rental/rentalService'
import { Badges, JobCard, NumberCard, Tile, Tiles } from '#/jobs/JobLists/JobCard'
import { JobList } from '#/jobs/JobLists/JobList'
import { signedInDriver, waitingOf, withJobs } from '#/jobs/JobLists/jobSource'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { formatAmount } from '#/rules/amounts'
import { formatDate } from '#/rules/dates'
import { jobNumber } from '#/rules/tripTexts'
import { type StringKey, Strings } from '#/strings/Strings'
import { type PageSource, usePagedList } from '#/ui/lists/usePagedList'
import { TripAddressView } from '#/ui/TripAddressView'

/** The server sends the whole list in one reply. */
const bookings: PageSource<RentalScheduledJob> = {
  // The page number is ignored and `isLast` is always true, so no second page is due. A reply
  // without `upcoming` counts as an empty list, but a missing reply is an error.
  ask: (_page, onSuccess, onError) =>
    rentalTripApi.getRentalMyJobsAPI(
      { user_id: signedInDriver() },
      reply => (reply ? onSuccess({ rows: reply.upcoming ?? [], isLast: true }) : onError()),
      onError,
    ),
  idOf: ({ id }) => id,
}

const myJobs = withJobs(bookings, waitingOf(TRIP_TYPE_RENTAL), ({ id, status }, record) => {
  // A waiting job's record names its amount and time differently from a booking. They are renamed
  // here because the row reads `trip_fare` and `trip_request_time`.
  const { est_trip_amount, request_time, ...rental } = recordOf({ ...record })
  // `id` and `status` come after the spread, so the job's own values win over those in its record.
  return { ...rental, id, status, trip_fare: est_trip_amount, trip_request_time: request_time }
})

const PACKAGE_NAMES: { readonly [type: number]: StringKey | undefined } = {
  [RENTAL_FARE_TYPE_HOURLY]: 'package_type_hourly',
  [RENTAL_FARE_TYPE_DAILY]: 'package_type_daily',
}

function RentalMyJobRow({ item, isUnread }: { item: RentalScheduledJob; isUnread?: boolean }) {
  const number = jobNumber(item.trip_number)
  // A missing `package_type` becomes NaN, which finds no name, and the row then leaves out the
  // package tile.
  const packageName = PACKAGE_NAMES[Number(item.package_type)]
  const open = () => NavigationService.push('UpcomingRentalOnTrip', { trip: item })
  if (isUnread) return <NumberCard type={TRIP_TYPE_RENTAL} id={item.id} status={item.status} onPress={open} />
  return (
    <JobCard label={number} onPress={open}>
      <Badges badges={[number]} status={item.status} />
      <TripAddressView fromAddress={item.pickup_location} toAddress={item.dropoff_location} />
      <Tiles>
        <Tile value={formatAmount(item.trip_fare)} label={Strings.package_fare} />
        {packageName && <Tile value={Strings[packageName]} label={Strings.package} />}
        <Tile value={formatDate(item.trip_request_time)} />
      </Tiles>
    </JobCard>
  )
}

export const RentalMyJobs = () => (
  <JobList
    list={usePagedList(myJobs)}
    ownJobsOf={TRIP_TYPE_RENTAL}
    empty={Strings.noScheduleTripsTitle}
    reloadOn={['RTacceptRequest', 'RTonUserCancel', 'RTonAdminCancel']}
  >
    {({ isUnread, ...item }) => <RentalMyJobRow item={item} isUnread={isUnread} />}
  </JobList>
)
