import { type EventListeners, listenToAll } from '#/core/EventBus'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { createScreenState } from '#/ui/createScreenState'
import { closePopup, type PopupRoute } from './popupRoute'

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
    askIfSure: (onSure: () => void) => question.write({ onSure }),
    onNo,
    onYes(): void {
      const { onSure } = question.read()
      onNo()
      onSure?.()
    },

    /** Returns the function that ends the ring and the listening. */
    open(listeners: EventListeners): () => void {
      silence = RequestSoundPlayer.holdRing()
      const stopListening = listenToAll(popup.route.key, listeners)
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
