import { memo } from 'react'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { OnTripView } from './OnTripView'
import { useOnTrip } from './useOnTrip'

type Props = { route: { params?: RouteParams['OnTrip'] } }

// The wrapper is drawn with each change of the session; the screen must not be.
const OnTripUI = memo(function OnTripUI({ route }: Props) {
  return <OnTripView {...useOnTrip(route.params)} />
})

/** A taxi trip from the driver's acceptance to its end. */
export const OnTrip = WarpperComponent(({ route }: Props) => <OnTripUI route={route} />)
