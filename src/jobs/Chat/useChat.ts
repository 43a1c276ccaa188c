import { useFocusEffect } from '@react-navigation/native'
import type { StackScreenProps } from '@react-navigation/stack'
import { useCallback, useMemo, useState } from 'react'
import { useSelector } from 'react-redux'
import { type Id, isSameId } from '#/base/ids'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { UserRecord } from '#/core/records/driver'
import type { State } from '#/core/store/store'
import { sendMessage } from '#/live/channel/peerMessages'
import { keepChatMessage } from '#/live/events/chatLines'
import { jobOfChat } from '#/live/events/jobOfChat'
import { tripApi } from '#/net/clients/tripApi'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

export type ChatProps = Pick<StackScreenProps<RouteParams, 'Chat'>, 'navigation' | 'route'>

/** The job of this chat, which stays the same when another job follows, and the ids by which its rider may write. */
function useJob(params: RouteParams['Chat']) {
  const [tripId] = useState(() => jobOfChat(params))
  const trip = useSelector((state: State) => state.trip.trip) ?? {}
  const job = trip.id === undefined || isSameId(trip.id, tripId) ? trip : {}
  const riders = [params?.userId, job.user_id, job.user?.id, job.requested_by].filter(Boolean).map(String)
  return { tripId, riders, user: job.user }
}

/** The rider's first name. The phone knows it only for the job in hand, so for another one the server is asked. */
function useName(rider: Id | undefined, known: UserRecord | undefined): string | undefined {
  const load = useCallback<Load<string | undefined>>(
    (onSuccess, onError) =>
      tripApi.getTripUser(rider ?? '', reply => onSuccess(reply?.user?.first_name), onError),
    [rider],
  )
  const { data } = useLoaded(rider && !known?.first_name ? load : undefined)
  return known?.first_name ?? data
}

/** The messages between the driver and the rider of one job. */
export function useChat({ navigation, route }: ChatProps) {
  const { tripId, riders, user } = useJob(route.params)
  const name = useName(riders[0], user)
  const driver = useSelector(({ session }: State) => String(session.user?.id))
  const all = useSelector((state: State) => state.chats.chats)

  const known = riders.join()
  const lines = useMemo(() => {
    // Leaves out what others have written: anybody who knows the address of the driver's inbox can write to it.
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

  /** If a tapped notification has started the application here, there is no screen to go back to. */
  const close = useCallback(() => {
    if (navigation.canGoBack()) navigation.goBack()
    else NavigationService.reset('Splash')
    return true
  }, [navigation])
  useFocusEffect(useCallback(() => handleAndroidBackButton(close), [close]))

  return { name, lines, driver, send, close }
}
