import type { ProofDraft } from '#/core/records/delivery'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { type JobName, keyOf } from './jobNames'

// Keeps the driver's proofs of pickup and delivery: photos and signatures. The customer who has signed is soon gone, so
// a proof must stay on the phone until the server has accepted that step of the job, also if the driver goes on with
// another job meanwhile. Proofs are not part of the store, because that is saved with each new position.
const ENTRY = 'proof'

/** How many proofs are kept at most. The phone never learns of the end of some jobs, so the oldest proofs are dropped. */
const MOST = 3

type KeptProof = {
  /** The job's key. Missing in a proof that an older version has kept. */
  job?: string
  /** The step for which the proof is: the service, the job, and its status before and after. */
  step: string
  draft: ProofDraft
}

let proofs: Promise<KeptProof[]> | undefined

async function readAll(): Promise<KeptProof[]> {
  const kept = (await readSealed(ENTRY).catch(() => undefined)) as KeptProof[] | KeptProof | null | undefined
  return [kept ?? []].flat()
}

/** All kept proofs. They are read from the phone only once, because only this page changes them. */
function allProofs(): Promise<KeptProof[]> {
  proofs ??= readAll()
  return proofs
}

/** Changes the kept proofs, one change after the other. If `edit` returns the same list, nothing is written. */
function change(edit: (kept: KeptProof[]) => KeptProof[]): void {
  proofs = allProofs().then(before => {
    const after = edit(before)
    if (after !== before)
      writeSealed(ENTRY, after).catch(error => console.log('The proofs cannot be kept', error))
    return after
  })
}

/** The proof that was kept for this very step. */
export async function readProof(step: string): Promise<ProofDraft | undefined> {
  return (await allProofs()).findLast(kept => kept.step === step)?.draft
}

const without = (name: JobName, kept: KeptProof[]) => kept.filter(({ job }) => job !== keyOf(name))

/** Keeps a proof, and replaces an earlier one of the same job. */
export const keepProof = (name: JobName, step: string, draft: ProofDraft) =>
  change(kept => [...without(name, kept).slice(1 - MOST), { job: keyOf(name), step, draft }])

/** Deletes the proof of a job: the server has accepted the step, or the job is over. */
export const forgetProof = (name: JobName) =>
  change(kept => {
    const others = without(name, kept)
    return others.length < kept.length ? others : kept
  })

/** Deletes all proofs, because the driver leaves this phone. */
export const forgetProofs = () => change(() => [])
