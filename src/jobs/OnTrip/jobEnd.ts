import type { Coordinates } from '#/base/geo'
import type { JobName } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import { pathOf } from '#/live/inHand/roads'
import { catchUpPath } from '#/live/location/catchUpPath'
import type { EndAddress } from './createEndAddress'

/** Where the driver is, and how far he has driven for a job. */
type Progress = { region: Coordinates | undefined; distance: number }

export async function progressOf(job: JobName): Promise<Progress> {
  await catchUpPath(job)
  return { region: store.getState().session.current_location?.region, distance: pathOf(job)?.distance ?? 0 }
}

/** What the server needs to close a job at a place; nothing when nobody can tell where the driver is. */
export async function describeEnd({ region, distance }: Progress, address: EndAddress) {
  if (!region) return undefined
  return {
    distance: distance.toFixed(2),
    dropoff_location: await address.find(region),
    dropoff_latitude: region.latitude,
    dropoff_longitude: region.longitude,
    currency: store.getState().session.company?.company_currency,
  }
}
