import { useSelector } from 'react-redux'
import type { State } from '#/core/store/store'
import { Strings } from '#/strings/Strings'
import { ProgressView } from '#/ui/screen/ProgressView'
import { TaxiHomeMapView } from './TaxiHomeMapView'
import { useTaxiHome } from './useTaxiHome'

/** The panel of the taxi service: a map around the driver, and the figures of his day. */
export function TaxiHome() {
  const isLocated = useSelector(({ session }: State) => !!session.current_location?.region)
  const home = useTaxiHome()
  return isLocated ? <TaxiHomeMapView {...home} /> : <ProgressView message={Strings.GettingLocation} />
}
