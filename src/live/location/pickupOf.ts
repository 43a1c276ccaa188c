import { type Coordinates, placeOf } from '#/base/geo'
import type { JobRecord } from '#/core/records/job'

/** The place at which a job begins. Each service has its own fields for it. */
export const pickupOf = ({
  pickup_latitude,
  pickup_longitude,
  location_info,
  vendor,
}: JobRecord): Coordinates | undefined =>
  placeOf(pickup_latitude, pickup_longitude) ??
  placeOf(location_info?.pickup_location_latitude, location_info?.pickup_location_longitude) ??
  placeOf(vendor?.latitude, vendor?.longitude)
