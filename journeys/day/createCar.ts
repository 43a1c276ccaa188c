import type { Place } from '../../backend/town/town'
import { rowOf } from '../accountSteps'
import { expect } from '../journey'
import type { Entry } from './books'
import type { Stage } from './createPhone'
import { halfwayOn, kerbAt, metresOf, type PlannedJob } from './plan'

/** Kilometres an hour. A busy phone times its positions badly, and must not take the car for a jump. */
const SPEED = 60
/** On the way to another customer, which no price counts. */
const FASTEST = 100

/** In degrees. */
const A_METRE_OR_TWO = 0.00002

const pointOf = ({ latitude, longitude }: Place) => `${latitude},${longitude}`

/** Milliseconds. From one end of the town to the other the car needs more than three minutes. */
const LONGEST_DRIVE = 280_000

const isSamePlace = (one: Place | undefined, other: Place) =>
  !!one && Math.hypot(one.latitude - other.latitude, one.longitude - other.longitude) < A_METRE_OR_TWO

/** The driver's car, from which his phone has its positions. */
export function createCar({ page, desk, self }: Stage) {
  /** Waits until the phone next reads where it is or, if a place is given, until it reads that it is there. */
  const reading = (place?: Place) =>
    page.waitForResponse(
      async answer => {
        if (!answer.url().includes('simulated_position')) return false
        return !place || isSamePlace(await answer.json(), place)
      },
      { timeout: LONGEST_DRIVE },
    )

  /** The car may have stood under a roof, where the phone hardly knows its place. */
  const leaveRoof = () => desk.do('positioning', { accuracy: '5' })

  /**
   * Drives to a place, and waits until the phone has read that the car is there. This car stops at full speed, as no real
   * one does, so the phone could miss the last metres.
   */
  async function driveTo(place: Place, speed = SPEED): Promise<void> {
    const isRead = reading(place)
    await desk.do('drive', { points: pointOf(place), speed: String(speed) })
    await isRead
  }

  async function setOutFor(place: Place): Promise<void> {
    await leaveRoof()
    // The phone has to know where the road begins.
    await reading()
    await driveTo(place)
  }

  /**
   * Waits until the phone has recorded several times that the car stands here, as it has at each real pickup. Only then
   * does it know that the way to the customer begins here, and not where the car has come from: it believes the place of
   * which it has more positions.
   */
  async function stand({ id }: Entry): Promise<void> {
    const since = Date.now()
    const reports = async () =>
      (await desk.log()).filter(({ time, details }) => {
        const { topic, trip_id } = Object(details)
        return time > since && topic?.endsWith('driver_location') && String(trip_id) === String(id)
      })
    await expect.poll(async () => (await reports()).length).toBeGreaterThan(4)
  }

  return {
    stand,
    driveOn: (address: string) => driveTo(kerbAt(address)),

    /** Drives to another customer while somebody's load is aboard. A jump would look like a fault of the phone. */
    async fetch(entry: Entry): Promise<void> {
      await leaveRoof()
      await driveTo(kerbAt(entry.job.road.from), FASTEST)
      await stand(entry)
    },

    /**
     * Puts the car where the customer waits, until the phone has told the server so. Before that the phone itself may
     * not know it yet, and a road that begins then would begin at the old place.
     */
    async park({ road }: PlannedJob): Promise<void> {
      await leaveRoof()
      const kerb = kerbAt(road.from)
      await desk.do('jump', { points: pointOf(kerb) })
      const isThere = async () => isSamePlace((await rowOf(page, self))?.place, kerb)
      await expect.poll(isThere, `the phone tells that it is at ${road.from}`).toBe(true)
    },

    /** Drives half the way to the destination, where something else comes between. */
    carryHalfway: ({ job }: Entry) => setOutFor(halfwayOn(job.road)),

    /**
     * Drives the customer or the load to the destination. Whatever came between, only this road counts: from half way, its
     * rest is the shortest road.
     */
    async carry(entry: Entry): Promise<void> {
      const { road } = entry.job
      await setOutFor(kerbAt(road.to))
      entry.metres = metresOf(road)
    },
  }
}

export type Car = ReturnType<typeof createCar>
