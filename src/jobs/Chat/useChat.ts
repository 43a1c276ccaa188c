import { useFocusEffect } from '@react-navigation/native'
import type { StackScreenProps } from '@react-navigation/stack'
import { useCallback, useMemo } from 'react'
import { useSelector } from 'react-redux'
import { type Id, isSameId } from '#/base/ids'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { State } from '#/core/store/store'
import { sendMessage } from '#/live/channel/peerMessages'
import { keepChatMessage } from '#/live/events/keepChatMessage'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'

export type ChatProps = Pick<StackScreenProps<RouteParams, 'Chat'>, 'navigation' | 'route'>

/** The job that the chat is about, and everybody who speaks for its rider. */
function useJob(params: RouteParams['Chat']) {
  const { trip = {}, currentTrip } = useSelector((state: State) => state.trip)
  const tripId: Id = params?.tripId ?? currentTrip.id ?? ''
  const job = trip.id === undefined || isSameId(trip.id, tripId) ? trip : {}
  const riders = [params?.userId, job.user_id, job.user?.id, job.requested_by].filter(Boolean).map(String)
  return { tripId, riders }
}

/** The lines between the driver and the rider of one job. */
export function useChat({ navigation, route }: ChatProps) {
  const { tripId, riders } = useJob(route.params)
  const driver = useSelector(({ session }: State) => String(session.user?.id))
  const all = useSelector((state: State) => state.chats.chats)

  const known = riders.join()
  const lines = useMemo(() => {
    // Anybody who knows the driver's inbox can write to it.
    const speakers = known ? [driver, ...known.split(',')] : undefined
    return all.filter(
      line => isSameId(line.tripId, tripId) && (!speakers || speakers.includes(line.user._id)),
    )
  }, [all, tripId, driver, known])

  async function send(text: string): Promise<void> {
    const [rider] = riders
    if (!rider) {
      showErrorToast(Strings.something_went_wrong)
      return
    }
    keepChatMessage(tripId, driver, text)
    const isSent = await sendMessage({ to_id: rider, tripId, message: text })
    if (!isSent) showErrorToast(Strings.please_check_internet)
  }

  /** A tapped notification may have started the application here. */
  const close = useCallback(() => {
    if (navigation.canGoBack()) navigation.goBack()
    else NavigationService.reset('Splash')
    return true
  }, [navigation])
  useFocusEffect(useCallback(() => handleAndroidBackButton(close), [close]))

  return { lines, driver, send, close }
}
