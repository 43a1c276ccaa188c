import { EventBus } from '#/core/EventBus'
import { aheadOfServer, clockDoubt, followClock } from '#/platform/phoneClock'
import { setTripField, store } from './store'
import type { JobNotes, TripPathRecord } from './TripSlice'

// Times of a job, such as waiting, are measured as the difference between two times of the phone's clock. If the clock is
// set in between, the times recorded before are moved along. So the customer pays only for time that has really passed.
// This also works over a reload.

/** Milliseconds by which two comparisons with the server may differ even if nobody has set the clock. */
const BLUR = 10_000

type Move = (time: number) => number

function moveNotes(notes: JobNotes, move: Move): JobNotes {
  const { waitingTimers, arrivedTimeStamp, startTimeStamp, sentTolls, provingAt, end: jobEnd } = notes
  const moveSeconds = (seconds: number) => Math.floor(move(seconds * 1000) / 1000)
  return {
    ...notes,
    waitingTimers: waitingTimers?.map(({ start, end, ...period }) => ({
      ...period,
      start: moveSeconds(start),
      ...(end !== undefined && { end: moveSeconds(end) }),
    })),
    arrivedTimeStamp: arrivedTimeStamp && moveSeconds(arrivedTimeStamp),
    startTimeStamp: startTimeStamp && move(startTimeStamp),
    sentTolls:
      sentTolls &&
      Object.fromEntries(
        Object.entries(sentTolls).map(([amount, sent]) => [
          amount,
          sent?.time ? { ...sent, time: move(sent.time) } : sent,
        ]),
      ),
    provingAt: provingAt && move(provingAt),
    end: jobEnd && { ...jobEnd, time: move(jobEnd.time) },
  }
}

function moveRoad(road: TripPathRecord, move: Move): TripPathRecord {
  const movePoint = (point: TripPathRecord['path'][number]) => ({ ...point, time: move(point.time) })
  const path = road.path.map(movePoint)
  const [first, last] = [path[0], path.at(-1)]
  return {
    ...road,
    path,
    duration: first && last ? last.time - first.time : road.duration,
    ...(road.strays && { strays: road.strays.map(movePoint) }),
    ...(road.near && { near: road.near.map(movePoint) }),
    ...(road.waits && { waits: road.waits.map(move) }),
    ...(road.gaps && { gaps: road.gaps.map(gap => ({ ...gap, end: move(gap.end) })) }),
  }
}

/** Moves all times that were recorded before the clock was set. Times from `until` on were surely recorded after that. */
function moveTimes(by: number, until = Number.POSITIVE_INFINITY): void {
  const now = Date.now()
  // A time that lies in the future was surely recorded before the clock was set back. And no time may end up in the
  // future.
  const move: Move = time => (time < until || time > now ? Math.min(time + by, now) : time)
  const { jobNotes, tripPath, newTripTimestamp, coveredRequests, clockAhead } = store.getState().trip
  const moved = Object.entries(jobNotes).map(([job, notes]) => [job, notes && moveNotes(notes, move)])
  store.dispatch(setTripField('jobNotes', Object.fromEntries(moved)))
  store.dispatch(
    setTripField(
      'tripPath',
      tripPath.map(road => moveRoad(road, move)),
    ),
  )
  store.dispatch(setTripField('newTripTimestamp', newTripTimestamp && move(newTripTimestamp)))
  store.dispatch(
    setTripField(
      'coveredRequests',
      coveredRequests?.map(kept => ({ ...kept, arrival: move(kept.arrival) })),
    ),
  )
  if (clockAhead !== undefined) store.dispatch(setTripField('clockAhead', clockAhead + by))
  if (moved.length > 0) EventBus.post('clock_set', by)
}

followClock(moveTimes)

/**
 * If the page cannot be sure whether the phone's clock was set, compares it with the server's, and moves the recorded
 * times if needed.
 */
export async function settleClock(): Promise<void> {
  if (clockDoubt.since() === undefined) return
  try {
    const ahead = await aheadOfServer()
    const { clockAhead = ahead } = store.getState().trip
    if (Math.abs(ahead - clockAhead) > BLUR) moveTimes(ahead - clockAhead, clockDoubt.since())
    clockDoubt.end()
    store.dispatch(setTripField('clockAhead', ahead))
  } catch (error) {
    console.log('No clock to compare the phone with', error)
  }
}
