import type { ProofDraft } from '#/core/records/delivery'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { type JobName, keyOf } from './jobNames'

// Whoever has signed is gone a minute later, so a proof stays on the phone until the server has taken its step, whatever
// other job moves on meanwhile. All have an entry of their own, for the store's is written anew with each position.
const ENTRY = 'proof'

/** The phone never hears of the end of some jobs, so only the latest proofs stay. */
const MOST = 3

type KeptProof = {
  /** Older versions kept one proof, and did not name its job here. */
  job?: string
  /** Names the service, the job, and the statuses from and to which the proof leads. */
  step: string
  draft: ProofDraft
}

let proofs: Promise<KeptProof[]> | undefined

async function readAll(): Promise<KeptProof[]> {
  const kept = (await readSealed(ENTRY)) as KeptProof[] | KeptProof | null | undefined
  return [kept ?? []].flat()
}

/** Read once: from then on nobody but this page changes them. */
function allProofs(): Promise<KeptProof[]> {
  proofs ??= readAll()
  return proofs
}

/** Changes follow one another. One that gives back what it got writes nothing. */
function change(edit: (kept: KeptProof[]) => KeptProof[]): void {
  proofs = allProofs().then(before => {
    const after = edit(before)
    if (after !== before)
      writeSealed(ENTRY, after).catch(error => console.log('The proofs cannot be kept', error))
    return after
  })
}

/** What was gathered for this very step. */
export async function readProof(step: string): Promise<ProofDraft | undefined> {
  return (await allProofs()).findLast(kept => kept.step === step)?.draft
}

const without = (name: JobName, kept: KeptProof[]) => kept.filter(({ job }) => job !== keyOf(name))

/** Takes the place of what was kept for the job before. */
export const keepProof = (name: JobName, step: string, draft: ProofDraft) =>
  change(kept => [...without(name, kept).slice(1 - MOST), { job: keyOf(name), step, draft }])

/** The step is taken, or the job is over. */
export const forgetProof = (name: JobName) =>
  change(kept => {
    const others = without(name, kept)
    return others.length < kept.length ? others : kept
  })

/** The driver leaves. */
export const forgetProofs = () => change(() => [])
