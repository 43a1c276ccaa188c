import type { Id } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { Service } from '#/config/codes/services'
import type { ProofDraft, ProofFile } from '#/core/records/delivery'

export type JobsParams = {
  /** Asks why a job is cancelled, closes, and hands the answer to `onCancel`. */
  CancelTrip:
    | {
        /** In the codes of the job's service. */
        tripStatus?: number
        /** The service; taxi when absent. */
        tripType?: Service
        /** The driver may answer in his own words. */
        showOtherReason?: boolean
        /** Gets the id of a reason, or the driver's own words and true. */
        onCancel?: (reason: Id, isOther?: boolean) => void
      }
    | undefined
  /** Without params the chat of the job in hand. */
  Chat: { userId?: Id; tripId?: Id; trip?: object } | undefined
  ViewTolls: {
    tripId: Id
    /** The service; taxi when absent. */
    tripType?: Service
  }
  FareBreakdownView: FareBreakdown
  /** Collects the proof of a handover, closes, and hands it over. */
  ParcelSelectImage: {
    trip?: object
    /** What was gathered for this handover before. */
    draft?: ProofDraft
    onChange?: (draft: ProofDraft) => void
    /** Gets the photo or the signature. */
    onSubmitClicked?: (file: ProofFile) => void
    /** Gets all of a full proof. Without it one of the two is asked for, whatever the edition wants. */
    onAllSubmit?: (photo: ProofFile, signature: ProofFile, note: string) => void
  }
  /** `encoded` is the picture in Base64. */
  ESignature: { onSave: (signature: { encoded: string }) => void }
}
