import { isTextKept } from '#/core/store/keptForm'
import { isTimeRunning } from '#/live/inHand/keptRequests'
import { hasOpenCall } from '#/net/request/openCalls'
import { wouldLoseRecord } from '#/platform/sealedStorage'
import { hasUnsaved } from '#/platform/unsaved'

/**
 * The rule for every reload that the page decides on itself: no request rings, the driver waits for no answer, the camera
 * is closed, and nothing that he has typed or photographed would get lost. What is kept on the phone is there again
 * afterwards.
 */
export const isReloadHarmless = (): boolean =>
  !isTimeRunning() && !hasOpenCall() && !hasUnsaved(isTextKept) && !wouldLoseRecord()
