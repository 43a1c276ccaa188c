import { NavigationService } from '#/core/navigation/NavigationService'
import type { DeliveryRecord, ProofFile } from '#/core/records/delivery'
import type { JobName } from '#/core/store/jobNames'
import { keepProof, readProof } from '#/core/store/keptProof'
import type { StepFields } from '#/jobs/OnTrip/JobService'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

export type ProofRules = {
  /** Where the object store files the pictures. */
  kind: 'parcel' | 'cargo'
  /** The server takes one picture and no note, so no edition asks for more. */
  isSingle?: boolean
}

type Handover = ProofRules & {
  name: JobName
  job: DeliveryRecord
  status: number
  isRunning(): boolean
  onConfirmed(): void
}

async function upload(files: readonly ProofFile[], { kind, job }: Handover): Promise<string | undefined> {
  const endWait = ProgressDialog.show()
  try {
    const addresses: string[] = []
    for (const file of files) addresses.push(await uploadImageOnS3(file, kind, 'driver', job.id))
    return addresses.join(',')
  } catch {
    // The upload has told the driver why.
    return undefined
  } finally {
    endWait()
  }
}

/**
 * Has the driver prove a handover, and uploads the pictures. It resolves to what the step is sent with, or to nothing
 * when an upload fails; the next try then begins with what he has gathered. It stays pending when he gives up.
 */
export async function takeProof(handover: Handover): Promise<StepFields | undefined> {
  const { kind, name, job, status, isSingle, isRunning, onConfirmed } = handover
  const step = [kind, job.id, job[`${kind}_status`], status].join()
  const draft = await readProof(step)
  if (!isRunning()) return undefined

  const { files, notes } = await new Promise<{ files: ProofFile[]; notes?: string }>(resolve => {
    NavigationService.navigate('ParcelSelectImage', {
      trip: job,
      draft,
      onChange: gathered => isRunning() && keepProof(name, step, gathered),
      onSubmitClicked: file => resolve({ files: [file] }),
      onAllSubmit: isSingle
        ? undefined
        : (photo, signature, notes) => resolve({ files: [photo, signature], notes }),
    })
  })
  if (!isRunning()) return undefined
  // The courier drives off while the pictures are on their way.
  onConfirmed()
  const image_url = await upload(files, handover)
  return image_url ? { image_url, ...(notes !== undefined && { notes }) } : undefined
}
