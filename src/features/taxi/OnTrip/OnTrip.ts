import { onTripScreen } from '#/jobs/OnTrip/onTripScreen'
import { createTripControl } from './createTripControl'
import { OnTripView } from './OnTripView'

/** A taxi trip from the driver's acceptance to its end. */
export const OnTrip = onTripScreen(createTripControl, OnTripView)
