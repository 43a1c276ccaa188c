import { type Coordinates, inFigures, isKnownPlace, metresBetween, placeOf } from '#/base/geo'
import { addressInTime } from '#/live/location/addressInTime'
import { getAddressFromLatLng } from '#/live/location/LocationService'
import { fetchReachability } from '#/platform/reachability'
import type { Stop } from './createRoad'

/** Metres from his destination at which a driver has come to it. */
const AT_DESTINATION = 50
/** Metres between two places that have one address. */
const SAME_PLACE = 20

/**
 * Finds the address at which a job ends. It is asked for as the driver comes to his destination, so that he waits for no
 * slow map service when he is there.
 */
export function createEndAddress(destination: () => Stop) {
  /** The last place that was asked for. Its answer may still be on its way. */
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
      // Without a network nobody was asked.
      if (!address && last === asked) last = undefined
    })
    return asked
  }

  /** Where nobody names the place in time, that is the destination's own address, else the coordinates. */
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

    /** Takes each position of a driver who has his customer or his load aboard. */
    async approach(here: Coordinates): Promise<void> {
      if (isThere(here) && (await fetchReachability()).isConnected) ask(here)
    },

    /** Where there is a network, the wait for the address begins with the press, and not once the proof is taken. */
    async prepare(here: Coordinates): Promise<void> {
      if ((await fetchReachability()).isConnected) find(here)
    },
  }
}

export type EndAddress = ReturnType<typeof createEndAddress>
