import type { Id } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { Coming } from './Coming'

export type JobsParams = {
  /** Asks why a job is cancelled, closes, and hands the answer to `onCancel`. */
  CancelTrip:
    | {
        /** In the codes of the job's service. */
        tripStatus?: number
        /** The service; taxi when absent. */
        tripType?: number
        /** The driver may answer in his own words. */
        showOtherReason?: boolean
        /** Gets the id of a reason, or the driver's own words and true. */
        onCancel?: (reason: Id, isOther?: boolean) => void
      }
    | undefined
  /** Without params the chat of the job in hand. */
  Chat: { userId?: Id | null; tripId?: Id; trip?: object } | undefined
  ViewTolls: {
    tripId: Id
    /** The service; taxi when absent. */
    tripType?: number
  }
  FareBreakdownView: FareBreakdown
} & Coming<'ESignature' | 'ParcelSelectImage'>
