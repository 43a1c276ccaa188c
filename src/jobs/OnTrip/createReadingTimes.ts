import type { EventListeners } from '#/core/EventBus'
import { store } from '#/core/store/store'
import { isPushAllowed } from '#/platform/push'
import { onceOnline, tryLater } from '#/platform/reachability'

/** Milliseconds. */
const BETWEEN_POLLS = 30_000

/** Only these tell of a new destination or driver. One who has refused notifications, or refuses them now, gets none. */
const hearsPushes = () => !!store.getState().session.fcmToken && isPushAllowed()

/**
 * When the record of an open job is read: as soon as messages may have been missed, every half a minute while one may
 * not come, and again after a question in vain.
 */
export function createReadingTimes(read: () => void) {
  let giveUp = () => {}
  let poll: ReturnType<typeof setInterval> | undefined
  /** The live link, which would tell of the job's end. */
  let isLinkDown = false

  /** A new question takes the place of the one that waits. */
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
    // A link that never came up, as after a restart, is not told as broken.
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
