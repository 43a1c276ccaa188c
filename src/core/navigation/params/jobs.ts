import type { Id } from '#/base/ids'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import type { Service } from '#/config/codes/services'
import type { ProofDraft, ProofFile } from '#/core/records/delivery'

export type JobsParams = {
  /** Asks the driver why he cancels the job. The screen then closes, and `onCancel` gets his answer. */
  CancelTrip:
    | {
        /** The job's status, in the codes of its service. */
        tripStatus?: number
        /** The service; taxi if absent. */
        tripType?: Service
        /** If true, the driver may also give a reason in his own words. */
        showOtherReason?: boolean
        /** Called with the id of a reason, or with the driver's own words and `true`. */
        onCancel?: (reason: Id, isOther?: boolean) => void
      }
    | undefined
  /** Without params it shows the chat of the job that the driver is working on. */
  Chat: { userId?: Id; tripId?: Id; trip?: object } | undefined
  ViewTolls: {
    tripId: Id
    /** The service; taxi if absent. */
    tripType?: Service
  }
  FareBreakdownView: FareBreakdown
  /** Lets the driver prove that he has picked up or delivered something, with a photo or a signature. */
  ParcelSelectImage: {
    trip?: object
    /** The part of the proof that the driver gave earlier. */
    draft?: ProofDraft
    onChange?: (draft: ProofDraft) => void
    /** The driver has gone back without a new proof. */
    onGiveUp?: () => void
    /** Called with the photo or the signature. */
    onSubmitClicked?: (file: ProofFile) => void
    /** Called with the whole proof. If absent, a photo or a signature is enough, also if the edition asks for more. */
    onAllSubmit?: (photo: ProofFile, signature: ProofFile, note: string) => void
  }
  /** `encoded` is the picture in Base64. */
  ESignature: { onSave: (signature: { encoded: string }) => void }
}
