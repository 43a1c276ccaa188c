import type { ProofDraft } from '#/core/records/delivery'
import { readSealed, writeSealed } from '#/platform/sealedStorage'

// Whoever has signed is gone a minute later, so a proof stays on the phone until the server has taken its step. It has
// an entry of its own, for the store's is written anew with each position.
const ENTRY = 'proof'

/** `step` names the service, the job, and the statuses from and to which the proof leads. */
type KeptProof = { step: string; draft: ProofDraft }

export const readProof = () => readSealed(ENTRY) as Promise<KeptProof | null | undefined>

export function keepProof(proof: KeptProof | null): void {
  writeSealed(ENTRY, proof).catch(error => console.log('The proof cannot be kept', error))
}

export const forgetProof = () => keepProof(null)
