import { type EventListeners, listenToAll } from '#/core/EventBus'
import type { JobNewsName } from '#/core/liveEvents'
import type { JobEvent } from '#/jobs/concernsJob'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { createScreenState } from '#/ui/createScreenState'
import { closePopup, type PopupRoute } from './popupRoute'

/** By live event: what the driver reads when the job is cancelled. */
export type Cancellations = Partial<Record<JobNewsName, string>>

/** What the driver is asked about his answer. */
type Question = {
  /** What a yes does, while he is asked whether he is sure. */
  onSure?: () => void
}

/** What all popups do that ask a driver about a job: each rings until he answers, asks whether he is sure, and closes once. */
export function createPopup(popup: PopupRoute) {
  const question = createScreenState<Question>({})
  let isOpen = true
  let silence = () => {}

  const onNo = () => question.write({ onSure: undefined })

  return {
    question,
    isOpen: () => isOpen,
    silence: () => silence(),
    /** Rings once more, after an answer that nobody has heard. */
    ring(): void {
      silence = RequestSoundPlayer.playSound()
    },
    askIfSure: (onSure: () => void) => question.write({ onSure }),
    onNo,
    onYes(): void {
      const { onSure } = question.read()
      onNo()
      onSure?.()
    },

    /** `onCancelled` gets the words of each cancellation. Returns the function that ends the ring and the listening. */
    open(
      cancellations: Cancellations,
      onCancelled: (words: string) => (event: JobEvent | undefined) => void,
      others: EventListeners = {},
    ): () => void {
      silence = RequestSoundPlayer.holdRing()
      const heard = Object.entries(cancellations).map(([key, words]) => [key, onCancelled(words)])
      const stopListening = listenToAll(popup.route.key, { ...Object.fromEntries(heard), ...others })
      return () => {
        isOpen = false
        stopListening()
        silence()
      }
    },

    close(): void {
      if (isOpen) closePopup(popup)
      isOpen = false
    },
  }
}

export type Popup = ReturnType<typeof createPopup>
