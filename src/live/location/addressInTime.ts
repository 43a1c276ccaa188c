import { type Coordinates, inFigures } from '#/base/geo'
import { within } from '#/base/within'
import { getAddressFromLatLng } from './LocationService'

/** Milliseconds. */
const LONGEST_WAIT = 2000

/**
 * The address of a place. If the map service takes longer than two seconds, the driver does not wait: he gets the
 * coordinates.
 */
export const addressInTime = async (place: Coordinates, address = getAddressFromLatLng(place)) =>
  (await within(LONGEST_WAIT, address)) ?? inFigures(place)
