import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import { store } from '#/core/store/store'
import { increaseLocationFrequency } from '#/live/channel/LiveChannelService'
import { dropTrip, isInHand } from '#/live/inHand/heldJobs'
import { pathOf } from '#/live/inHand/roads'
import { showJobEnd } from '#/live/inHand/showJobEnd'
import { catchUpPath } from '#/live/location/catchUpPath'
import { getAddressFromLatLng } from '#/live/location/LocationService'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import type { JobService, RunningJob } from './JobService'

/** Where the driver is, and how far he has driven for a job. */
export type Progress = { region: Coordinates | undefined; distance: number }

export async function progressOf(id: Id | undefined): Promise<Progress> {
  await catchUpPath(id)
  return { region: store.getState().session.current_location?.region, distance: pathOf(id)?.distance ?? 0 }
}

/** What the server needs to close a job at a place; nothing when nobody can tell where the driver is. */
export async function describeEnd({ region, distance }: Progress) {
  if (!region) return undefined
  return {
    distance: distance.toFixed(2),
    dropoff_location: await getAddressFromLatLng(region).catch(() => ''),
    dropoff_latitude: region.latitude,
    dropoff_longitude: region.longitude,
    currency: store.getState().session.company?.company_currency,
  }
}

/** The server has closed the job: the driver goes on to collect his money. */
export function leaveCompletedJob<Job extends RunningJob>(service: JobService<Job>, job: Job): void {
  if (!isInHand(service.type, job.id)) return
  const driven = pathOf(job.id)
  if (driven) service.addPath(driven.trip_id, driven.path)
  increaseLocationFrequency(false)
  showJobEnd(service.type, job)
  dropTrip()
  RemoteLogger.setDefaultAttribute('label', '')
}
