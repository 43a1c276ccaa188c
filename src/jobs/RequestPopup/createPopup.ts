import { type EventListeners, listenToAll } from '#/core/EventBus'
import type { JobNewsName } from '#/core/liveEvents'
import type { JobEvent } from '#/jobs/concernsJob'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { createScreenState } from '#/ui/createScreenState'
import { closePopup, type PopupRoute } from './popupRoute'

/** For each live event that cancels the job, the text that the driver reads. */
export type Cancellations = Partial<Record<JobNewsName, string>>

/** Asks the driver whether he is sure of his answer. */
type Question = {
  /** Called if he is sure. Set only while the question is open. */
  onSure?: () => void
}

/** What all popups about a job do: they ring until the driver answers, ask if he is sure, and close once. */
export function createPopup(popup: PopupRoute) {
  const question = createScreenState<Question>({})
  let isOpen = true
  let silence = () => {}

  const onNo = () => question.write({ onSure: undefined })

  return {
    question,
    isOpen: () => isOpen,
    silence: () => silence(),
    /** Rings again, because the server has not heard the driver's answer. */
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

    /** `onCancelled` gets the text for each cancellation. Returns the function that ends the ring and the listening. */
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
