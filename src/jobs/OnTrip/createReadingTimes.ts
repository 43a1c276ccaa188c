import type { EventListeners } from '#/core/EventBus'
import { store } from '#/core/store/store'
import { isPushAllowed } from '#/platform/push'
import { onceOnline, tryLater } from '#/platform/reachability'

/** Milliseconds. */
const BETWEEN_POLLS = 30_000

/** Whether push messages come. Only they tell of a new destination or driver, and the driver may refuse them. */
const hearsPushes = () => !!store.getState().session.fcmToken && isPushAllowed()

/**
 * Decides when the record of an open job is read: as soon as messages may have been missed, every half minute while
 * messages may not arrive, and again after a question that got no answer.
 */
export function createReadingTimes(read: () => void) {
  let giveUp = () => {}
  let poll: ReturnType<typeof setInterval> | undefined
  /** Whether the live link is down, so that no message would tell that the job is over. */
  let isLinkDown = false

  /** Drops the question that waits for its next try, because a new one takes its place. */
  const stopWaiting = () => giveUp()

  function readOnceOnline(): void {
    stopWaiting()
    giveUp = onceOnline(read)
  }

  const noteLink = (isDown: boolean) => () => {
    isLinkDown = isDown
  }

  const listeners: EventListeners = {
    catch_up: () => read(),
    MqttConnect: noteLink(false),
    MqttDisconnect: noteLink(true),
    // `MqttDisconnect` does not come for a link that was never up, as after a restart.
    disconnectOnDelay: noteLink(true),
  }

  return {
    listeners,
    stopWaiting,
    readOnceOnline,

    askLater(ask: () => void, pause: number): void {
      stopWaiting()
      giveUp = tryLater(ask, pause)
    },

    startPolling(): void {
      poll = setInterval(() => (isLinkDown || !hearsPushes()) && readOnceOnline(), BETWEEN_POLLS)
    },

    /** The job is over, or its screen closes. */
    stop(): void {
      clearInterval(poll)
      stopWaiting()
    },
  }
}
