import { useEffect } from 'react'
import { useSelector } from 'react-redux'
import { type State, store } from '#/core/store/store'
import { untilLoaded } from '#/platform/untilLoaded'

/**
 * Sends the driver's SOS again if no answer has come yet, after the page was loaded anew or the driver has signed in
 * again.
 */
export function useWaitingAlarm(): void {
  const isSignedIn = useSelector(({ session }: State) => session.is_logged_in)
  useEffect(() => {
    if (isSignedIn && store.getState().session.alarm)
      untilLoaded(() => import('#/jobs/OnTrip/sendSos')).then(({ sendWaitingAlarm }) => sendWaitingAlarm())
  }, [isSignedIn])
}
