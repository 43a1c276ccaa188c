import { type Coordinates, inFigures, isKnownPlace, metresBetween, placeOf } from '#/base/geo'
import { STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import type { JobName } from '#/core/store/jobNames'
import { noteAtOnce, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { MeasuredEnd } from '#/core/store/TripSlice'
import { pathOf } from '#/live/inHand/roads'
import { catchUpPath } from '#/live/location/catchUpPath'
import { phoneTime } from '#/platform/phoneClock'
import { companyUnit } from '#/rules/distances'
import type { EndAddress } from './createEndAddress'
import type { Stop } from './createRoad'
import { secondsWaited } from './waitingPeriods'

// Who ends a job in a dead spot drives on, and presses again where there is a network. His customer has left by then, and
// pays for no way out of a garage: so the next press counts as the first one, wherever it reaches the server.

/** Milliseconds and metres after which he may have gone on with his customer all the same. */
const LONGEST_TIME_OUT = 300_000
const LONGEST_WAY_OUT = 500

/** Metres between two places that are the same, however they are written. */
const SAME_PLACE = 20

/** Where the customer is still to be brought, the destination last. */
const stopsOf = ({ wayPoints = [], ...destination }: Stop): Coordinates[] =>
  [...wayPoints, destination]
    .map(({ latitude, longitude }) => placeOf(latitude, longitude))
    .filter(isKnownPlace)

function isSameWay(stops: readonly Coordinates[], others: readonly Coordinates[]): boolean {
  const isSame = (place: Coordinates, other = place) => metresBetween(place, other) <= SAME_PLACE
  return stops.length === others.length && stops.every((place, at) => isSame(place, others[at]))
}

/** In the company's unit. */
const drivenSince = (job: JobName, press: number): number =>
  (pathOf(job)?.path ?? [])
    .filter(({ time }) => time > press)
    .reduce((sum, { distanceFromLastLocation = 0 }) => sum + distanceFromLastLocation, 0)

/** Sums of the same steps may differ in their last figure, and then in the hundredths for which the customer pays. */
const withoutNoise = (distance: number): number => Number(distance.toFixed(6))

/**
 * Tells where the driver ends his job, and what it has taken until there, by his first press that still counts. Nothing when
 * nobody can tell where he is.
 */
export async function measureEnd(job: JobName, destination: Stop): Promise<MeasuredEnd | undefined> {
  await catchUpPath(job)
  const time = phoneTime()
  const { end } = notesOf(job)
  const { distance: driven = 0, pickUpDistance = 0 } = pathOf(job) ?? {}
  const stops = stopsOf(destination)
  if (end && time - end.time <= LONGEST_TIME_OUT && isSameWay(end.stops, stops)) {
    const wayOut = drivenSince(job, end.time)
    // A gap before it may have got its road only since, for that is asked for where there is a network.
    if (wayOut * companyUnit().metres <= LONGEST_WAY_OUT)
      return { ...end, distance: withoutNoise(driven - wayOut), pickUpDistance }
  }
  const { region: place } = store.getState().session.current_location ?? {}
  const distance = withoutNoise(driven)
  return (
    place && { time, place, stops, distance, pickUpDistance, waited: secondsWaited(job, STATUS_IN_PROGRESS) }
  )
}

/** The driver has confirmed this end. What follows may fail, and the page may die. */
export const keepEnd = (job: JobName, end: MeasuredEnd): void => noteAtOnce(job, { end })

/** The server has refused it. */
export const forgetEnd = (job: JobName): void => noteAtOnce(job, { end: undefined })

/** The server is asked for this end. Where nobody could name its place, the next press asks for the address again. */
export function noteEndAskedFor(job: JobName, end: MeasuredEnd, found: string): void {
  const address = found && found !== inFigures(end.place) ? found : undefined
  noteAtOnce(job, { isEndAskedFor: true, end: { ...end, address } })
}

export const addressOf = async ({ address, place }: MeasuredEnd, addresses: EndAddress): Promise<string> =>
  address ?? (await addresses.find(place))
