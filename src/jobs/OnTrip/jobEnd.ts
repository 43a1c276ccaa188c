import { type Coordinates, inFigures, isKnownPlace, metresBetween, placeOf } from '#/base/geo'
import { STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import type { JobName } from '#/core/store/jobNames'
import { LONGEST_TIME_OUT, noteAtOnce, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { MeasuredEnd } from '#/core/store/TripSlice'
import { tollsInDoubt } from '#/live/fare/tolls'
import { pathOf } from '#/live/inHand/roads'
import { catchUpPath } from '#/live/location/catchUpPath'
import { leaveOutDetours } from '#/live/location/leaveOutDetours'
import { lengthOf } from '#/live/location/lengthenRoad'
import { phoneTime } from '#/platform/phoneClock'
import { companyUnit } from '#/rules/distances'
import type { EndAddress } from './createEndAddress'
import type { Stop } from './createRoad'
import { secondsWaited } from './waitingPeriods'

// A driver who ends a job where there is no network drives on, and presses the button again where there is one. By then
// his customer has left, and must not pay for the way out of a garage. So the second press ends the job where the
// driver pressed first, wherever he is by then.

/** After so many metres the driver may have gone on with his customer: the first press is void. */
const LONGEST_WAY_OUT = 500

/** Stops within so many metres of each other are taken for the same place, however the server writes them. */
const SAME_PLACE = 20

/** Where the customer still has to be taken, the destination last. */
const stopsOf = ({ wayPoints = [], ...destination }: Stop): Coordinates[] =>
  [...wayPoints, destination]
    .map(({ latitude, longitude }) => placeOf(latitude, longitude))
    .filter(isKnownPlace)

function isSameWay(stops: readonly Coordinates[], others: readonly Coordinates[]): boolean {
  const isSame = (place: Coordinates, other = place) => metresBetween(place, other) <= SAME_PLACE
  return stops.length === others.length && stops.every((place, at) => isSame(place, others[at]))
}

/** The distance that the driver has driven since the press, in the company's unit. */
const drivenSince = (job: JobName, press: number): number =>
  lengthOf((pathOf(job)?.path ?? []).filter(({ time }) => time > press))

/** Sums of the same steps may differ in the last digit. Rounding could make the customer pay for that. */
const withoutNoise = (distance: number): number => Number(distance.toFixed(6))

type Press = Omit<MeasuredEnd, 'distance' | 'pickUpDistance'>

function earlierPress(job: JobName, stops: Coordinates[]): Press | undefined {
  const { end } = notesOf(job)
  if (!end || phoneTime() - end.time > LONGEST_TIME_OUT || !isSameWay(end.stops, stops)) return undefined
  return drivenSince(job, end.time) * companyUnit().metres <= LONGEST_WAY_OUT ? end : undefined
}

function thisPress(job: JobName, stops: Coordinates[]): Press | undefined {
  const { region: place } = store.getState().session.current_location ?? {}
  return place && { time: phoneTime(), place, stops, waited: secondsWaited(job, STATUS_IN_PROGRESS) }
}

/**
 * Where the driver ends his job, with the distance and the waiting time until there. If an earlier press still counts,
 * it is the place of that press. Nothing if nobody knows where the driver is.
 */
export async function measureEnd(job: JobName, destination: Stop): Promise<MeasuredEnd | undefined> {
  await catchUpPath(job)
  const stops = stopsOf(destination)
  const press = earlierPress(job, stops) ?? thisPress(job, stops)
  if (!press) return undefined
  await leaveOutDetours(job, press.time)
  // The distance until an earlier press is worked out again. The road through a gap before it may only be known now, as
  // looking it up takes a network.
  const { distance = 0, pickUpDistance = 0 } = pathOf(job) ?? {}
  return { ...press, distance: withoutNoise(distance - drivenSince(job, press.time)), pickUpDistance }
}

/** Keeps the end that the driver has confirmed: what follows may fail, and the page may be closed. */
export const keepEnd = (job: JobName, end: MeasuredEnd): void => noteAtOnce(job, { end })

/** The server has refused the end, so the handover is over, too. */
export const forgetEnd = (job: JobName): void => noteAtOnce(job, { end: undefined, provingAt: undefined })

/** The server is asked for this end. If no address was found for its place, the next press asks for it again. */
export function noteEndAskedFor(job: JobName, end: MeasuredEnd, found: string): void {
  const address = found && found !== inFigures(end.place) ? found : undefined
  noteAtOnce(job, { isEndAskedFor: true, end: { ...end, address }, missingTolls: tollsInDoubt(job) })
}

export const addressOf = async ({ address, place }: MeasuredEnd, addresses: EndAddress): Promise<string> =>
  address ?? (await addresses.find(place))
