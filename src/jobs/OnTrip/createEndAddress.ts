import { type Coordinates, inFigures, isKnownPlace, metresBetween, placeOf } from '#/base/geo'
import { addressInTime } from '#/live/location/addressInTime'
import { getAddressFromLatLng } from '#/live/location/LocationService'
import { fetchReachability } from '#/platform/reachability'
import type { Stop } from './createRoad'

/** Within so many metres of the destination the driver counts as being there. */
const AT_DESTINATION = 50
/** Places within so many metres of each other are taken to have the same address. */
const SAME_PLACE = 20

/**
 * Finds the address at which a job ends. The phone asks for it while the driver is still coming to his destination, so
 * that he need not wait for a slow map service when he ends the job.
 */
export function createEndAddress(destination: () => Stop) {
  /** The last place whose address was asked for. The answer may still be on its way. */
  let last: { place: Coordinates; address: Promise<string>; inTime?: Promise<string> } | undefined

  function isThere(here: Coordinates): boolean {
    const { latitude, longitude } = destination()
    const place = placeOf(latitude, longitude)
    return isKnownPlace(place) && metresBetween(here, place) <= AT_DESTINATION
  }

  function ask(here: Coordinates): NonNullable<typeof last> {
    if (last && metresBetween(last.place, here) <= SAME_PLACE) return last
    const asked: typeof last = { place: here, address: getAddressFromLatLng(here).catch(() => '') }
    last = asked
    asked.address.then(address => {
      // An empty answer means that there was no network. The next call asks again.
      if (!address && last === asked) last = undefined
    })
    return asked
  }

  /**
   * The address of the place. If none comes in time: the destination's own for a driver who is there, else the
   * coordinates.
   */
  async function find(here: Coordinates): Promise<string> {
    const asked = ask(here)
    const { place, address } = asked
    asked.inTime ??= addressInTime(place, address)
    const found = await Promise.race([address, asked.inTime])
    if (found && found !== inFigures(place)) return found
    return (isThere(here) && destination().address) || (found && inFigures(here))
  }

  return {
    find,

    /** To be called with each position while the customer or his goods are on board. */
    async approach(here: Coordinates): Promise<void> {
      if (isThere(here) && (await fetchReachability()).isConnected) ask(here)
    },

    /**
     * To be called when the driver presses the button. If there is a network, the time that he has to wait for the
     * address begins then, and not after he has taken the proof.
     */
    async prepare(here: Coordinates): Promise<void> {
      if ((await fetchReachability()).isConnected) find(here)
    },
  }
}

export type EndAddress = ReturnType<typeof createEndAddress>
