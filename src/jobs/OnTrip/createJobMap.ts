import { isKnownPlace, type LocationFix } from '#/base/geo'
import { note, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { MapRef } from '#/ui/MyMap/createMapRef'
import { createDriverMarker } from './createDriverMarker'
import { createRoad } from './createRoad'
import type { JobService, RunningJob } from './JobService'
import type { JobScreen } from './jobState'
import { meterOf } from './keptJob'

/** Keeps the map of a running job up to date: the driver's car, his road, and how far and how long it is. */
export function createJobMap<Job extends RunningJob>(
  service: JobService<Job>,
  { read, write }: JobScreen<Job>,
) {
  const isMeasured = () => !!service.isMeasured?.(read().trip)
  const driver = createDriverMarker()
  const road = createRoad(service.route, found => write(isMeasured() ? { path: found.path } : found))
  let map: MapRef | undefined
  let ledTo: string | undefined

  async function lead(fix?: LocationFix): Promise<void> {
    const stop = service.nextStop(read().trip)
    const course = JSON.stringify(stop)
    if (ledTo !== undefined && course !== ledTo) road.clear()
    ledTo = course
    await road.lead(stop, fix)

    const position = fix ?? store.getState().session.current_location?.region
    const target = { latitude: Number(stop.latitude), longitude: Number(stop.longitude) }
    const edgePadding = service.mapPadding?.()
    if (position && edgePadding && isKnownPlace(target))
      map?.fitToCoordinates([position, target], { edgePadding })
  }

  function measure(): void {
    if (!isMeasured()) return
    const job = { type: service.type, id: read().trip.id }
    if (notesOf(job).startTimeStamp) write(meterOf(job))
    else note(job, { startTimeStamp: Date.now() })
  }

  return {
    car: driver.place,
    clearRoad: road.clear,

    /** Follows the driver to a new position, or the job to a new status. */
    update(fix?: LocationFix): void {
      lead(fix)
      if (fix) driver.moveTo(fix)
      measure()
    },

    attach(ref: MapRef | undefined): void {
      map = ref
    },
  }
}
