import type { ReactNode } from 'react'
import type { DeliveryRecord } from '#/core/records/delivery'
import { Tile, Tiles } from '#/jobs/JobLists/JobCard'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { TripAddressView } from '#/ui/TripAddressView'
import { placesOf } from './deliveryJob'

// What the cards of all listed deliveries show.

export function DeliveryAddresses({ job }: { job: DeliveryRecord }) {
  const { pickup, dropoff } = placesOf(job)
  return <TripAddressView fromAddress={pickup.address} toAddress={dropoff.address} />
}

/** The fare, the kind of package and the estimated time. The children stand beside the kind of package. */
export const DeliveryFigures = ({ job, children }: { job: DeliveryRecord; children?: ReactNode }) => (
  <Tiles>
    <Tile value={formatAmount(job.est_fare)} label={Strings.fare} />
    <Tile value={job.package_details?.package_type} label={Strings.packageType}>
      {children}
    </Tile>
    <Tile value={`${job.est_time ?? 0} ${Strings.min}`} label={Strings.estTime} />
  </Tiles>
)
