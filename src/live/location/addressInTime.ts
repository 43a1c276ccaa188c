import { type Coordinates, inFigures } from '#/base/geo'
import { within } from '#/base/within'
import { getAddressFromLatLng } from './LocationService'

/** Milliseconds. */
const LONGEST_WAIT = 2000

/** For a driver at work, who waits for no slow map service: after two seconds the coordinates stand for the address. */
export const addressInTime = async (place: Coordinates, address = getAddressFromLatLng(place)) =>
  (await within(LONGEST_WAIT, address)) ?? inFigures(place)
