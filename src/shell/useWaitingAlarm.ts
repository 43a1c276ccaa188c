import { useEffect } from 'react'
import { useSelector } from 'react-redux'
import { type State, store } from '#/core/store/store'
import { untilLoaded } from '#/platform/untilLoaded'

/** An alarm that no server has answered goes out again from a new page, and once its driver has signed in anew. */
export function useWaitingAlarm(): void {
  const isSignedIn = useSelector(({ session }: State) => session.is_logged_in)
  useEffect(() => {
    if (isSignedIn && store.getState().session.alarm)
      untilLoaded(() => import('#/jobs/OnTrip/sendSos')).then(({ sendWaitingAlarm }) => sendWaitingAlarm())
  }, [isSignedIn])
}
