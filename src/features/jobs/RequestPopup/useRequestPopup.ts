import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { EventBus } from '#/app/core/EventBus'
import { handleAndroidBackButton } from '#/app/core/navigation/AndroidBackButton'
import type { RouteName } from '#/app/core/navigation/RouteParams'
import { setTripField, store } from '#/app/core/store/store'
import type { Id } from '#/base/ids'
import { isSameId } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { Utils } from '#/config/resources/Utils'
import { clearNotification } from '#/live/notifications/PushNotificationHandler'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { Slack } from '#/net/reports/Slack'
import { backgroundTimer } from '#/platform/backgroundTimer'
import { type StringKey, Strings } from '#/strings/Strings'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { FlashMessage } from '#/ui/dialogs/FlashMessage'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { concernsJob, type JobEvent } from '../concernsJob'

/** How a request ends without an accept: by the driver, at the end of his time, or with its screen. */
export type Refusal = 'refused' | 'late' | 'closed'

export type Answer = 'accepted' | 'refused'

/** What a service says of its request. */
type RequestedJob = {
  route: RouteName
  jobId: Id
  tripType: number
  /** Seconds that the driver has to answer; 30 when absent. */
  timeOut?: Numeric
  /** The job is his already, and he only takes note of it. */
  isAssigned: boolean
  /** By live event: what the driver reads when the job is cancelled. */
  cancellations: { readonly [event: string]: StringKey }
  /** The notice that told of the request. */
  notificationId: number
  /** Tells the server. `onEnd` comes after its answer, whatever that is. */
  reject: (how: Refusal, onEnd: () => void) => void
  /** Where every end but an accept leads. */
  goBack: () => void
}

type Navigation = {
  isFocused(): boolean
  addListener(event: 'focus', listener: () => void): () => void
}

const SECOND = 1000
const USUAL_TIME = '30'

function measureTime(timeOut: Numeric | undefined) {
  const arrival = store.getState().trip.newTripTimestamp
  const maxTime = Number.parseInt(String(timeOut || USUAL_TIME), 10)
  return { arrival, maxTime, secondsAtStart: Math.trunc(maxTime - (Date.now() - arrival) / SECOND) }
}

type Asked = { jobId: Id; tripType: number }

/** What the screen that opened last asks. */
let latest: Asked | undefined

/** Live messages may come twice. Then the later screen asks for the same job, and the answer is its own. */
function isAskedAnew(asked: Asked): boolean {
  const { newTripRequest } = store.getState().trip
  const isSame = (id: Id | undefined, type: number | undefined) =>
    isSameId(id, asked.jobId) && type === asked.tripType
  return (
    isSame(newTripRequest?.id, newTripRequest?.type) ||
    (latest !== asked && isSame(latest?.jobId, latest?.tripType))
  )
}

/**
 * What goes on behind every screen that asks a driver whether he takes a job: one answer, by him or for him, before his
 * time is up. A newer request may take the screen's place at any moment; what is that request's own stays untouched.
 */
export function useRequestPopup(navigation: Navigation, job: RequestedJob) {
  const [{ arrival, maxTime, secondsAtStart }] = useState(() => measureTime(job.timeOut))
  const [secondsLeft, setSecondsLeft] = useState(secondsAtStart)
  const [answer, setAnswer] = useState<Answer>()
  const now = useRef({
    secondsLeft: secondsAtStart,
    isActionPerformed: job.isAssigned,
    hasLeft: false,
    isAsking: false,
    silence() {},
    endCountdown() {},
  }).current
  const [asked] = useState<Asked>(() => ({ jobId: job.jobId, tripType: job.tripType }))

  /** Ends the waiting, before anything is sent. False when the request was answered before: then nothing may be. */
  function take(given: Answer): boolean {
    if (now.isActionPerformed) return false
    now.isActionPerformed = true
    setAnswer(given)
    now.endCountdown()
    now.silence()
    return true
  }

  /**
   * Goes on to another screen, once, and only from this one: beneath another it waits until the driver comes back to it,
   * and `meanwhile` tells that it has to.
   */
  function leave(go: () => void, meanwhile?: () => void): void {
    if (now.hasLeft) return
    now.hasLeft = true
    now.silence()
    if (navigation.isFocused()) {
      go()
      return
    }
    meanwhile?.()
    const stop = navigation.addListener('focus', () => {
      stop()
      go()
    })
  }

  function refuse(how: Refusal): void {
    if (take('refused')) job.reject(how, () => leave(job.goBack))
  }

  function stopAsking(): void {
    now.isAsking = false
    BottomAlertDialog.hide()
  }

  function askConfirmationForReject(): void {
    if (now.isActionPerformed) return
    now.isAsking = true
    BottomAlertDialog.show({
      title: '',
      message: Strings.are_you_sure,
      cancelable: true,
      positiveButton: {
        title: Strings.yes,
        onPress() {
          stopAsking()
          refuse('refused')
        },
      },
      negativeButton: { title: Strings.no, onPress: stopAsking },
    })
  }

  const tick = useEffectEvent(() => {
    now.secondsLeft = now.secondsLeft > 0 ? now.secondsLeft - 1 : 0
    setSecondsLeft(now.secondsLeft)
    if (now.secondsLeft === 0) refuse('late')
  })

  const cancel = useEffectEvent((event: JobEvent | null, text: StringKey) => {
    if (now.hasLeft || !concernsJob(event, job.jobId)) return
    take('refused')
    leave(job.goBack)
    Utils.showFlashMessage(Strings[text])
  })

  const open = useEffectEvent(() => {
    latest = asked
    now.silence = RequestSoundPlayer.holdRing()
    // What tells of an earlier request would lie over the buttons of this one.
    FlashMessage.hide()
    Snackbar.hide()
    store.dispatch(setTripField('newTripRequest', {}))
    if (secondsAtStart <= 0) Slack.postRequestTimerZero(job.jobId, job.tripType)
    if (!now.isActionPerformed) now.endCountdown = backgroundTimer.start(SECOND, tick)
    for (const [event, text] of Object.entries(job.cancellations))
      EventBus.listen<JobEvent | null>(event, job.route, data => cancel(data, text))
    return handleAndroidBackButton(() => {
      askConfirmationForReject()
      return true
    })
  })

  const close = useEffectEvent((releaseBackButton: () => void) => {
    releaseBackButton()
    now.silence()
    for (const event of Object.keys(job.cancellations)) EventBus.removeEventFromKey(event, job.route)
    // A newer request has a notice under the same id, and its arrival has closed all dialogs.
    if (store.getState().trip.newTripTimestamp === arrival) {
      clearNotification(job.notificationId)
      if (now.isAsking) stopAsking()
    }
    if (take('refused') && !isAskedAnew(asked)) job.reject('closed', () => {})
  })

  useEffect(() => {
    const releaseBackButton = open()
    return () => close(releaseBackButton)
  }, [])

  return {
    /** Never below 0. */
    secondsLeft: Math.max(secondsLeft, 0) || 0,
    maxTime,
    /** What the driver, or the end of his time, has answered; the controls are dead from then on. */
    answer,
    take,
    leave,
    rejectRequest: () => refuse('refused'),
    askConfirmationForReject,
  }
}
