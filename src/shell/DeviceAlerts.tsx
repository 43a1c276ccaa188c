import { useEffect } from 'react'
import { useSelector } from 'react-redux'
import type { State } from '#/core/store/store'
import { AwsUtils } from '#/platform/AwsUtils'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'

type Props = {
  gpsConnected: boolean
  autoTime: boolean
  mockLocation: boolean
  onLocationReportsEnd: () => void
}

/** Whoever is online has this script already, and nobody else needs it at the start. */
const askForPosition = () =>
  import('#/live/location/LocationService').then(({ getLatestLocation }) => getLatestLocation())

/**
 * Three alerts that cover every screen while the GPS is off, the clock is not set by itself, or the position is a fake.
 */
export function DeviceAlerts({ gpsConnected, autoTime, mockLocation, onLocationReportsEnd }: Props) {
  const isWorking = useSelector(
    ({ session }: State) => session.is_logged_in === true && session.isOnline === true,
  )

  // Only a real position removes the alert for a fake one, and none comes once the driver has stopped working.
  useEffect(() => {
    if (!isWorking) onLocationReportsEnd()
  }, [isWorking, onLocationReportsEnd])

  return (
    <>
      <AlertDialog
        visible={!gpsConnected && isWorking}
        message="It looks like you have turned off your GPS. Please enable GPS for seamless service."
        positiveButton={{ title: 'Enable GPS', onPress: () => askForPosition().catch(() => {}) }}
      />
      <AlertDialog
        visible={!autoTime}
        message={Strings.autoTimeAlertMessage}
        positiveButton={{ title: Strings.GoToSettings, onPress: () => AwsUtils.askForSetAutoTimeZone() }}
      />
      <AlertDialog
        visible={mockLocation}
        title={Strings.mockLocationAlertTitle}
        message={Strings.mockLocationAlertMessage}
        positiveButton={{ title: Strings.btnOkay, onPress: () => {} }}
      />
    </>
  )
}
