import { STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { NavigationService, openScreens } from '#/core/navigation/NavigationService'
import type { DeliveryRecord, ProofFile } from '#/core/records/delivery'
import type { JobName } from '#/core/store/jobNames'
import { note, noteAtOnce } from '#/core/store/jobNotes'
import { keepProof, readProof } from '#/core/store/keptProof'
import type { StepFields } from '#/jobs/OnTrip/JobService'
import { endProving, takeNextTrip } from '#/live/inHand/heldJobs'
import { statusIn } from '#/live/inHand/standing'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import { phoneTime } from '#/platform/phoneClock'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

export type ProofRules = {
  /** The kind of load. The pictures are stored under it. */
  kind: 'parcel' | 'cargo'
  /** The server accepts one picture and no note, so the driver is asked for no more in any edition. */
  isSingle?: boolean
}

type Handover = ProofRules & {
  name: JobName
  job: DeliveryRecord
  status: number
  isRunning(): boolean
  /** Whether the job is still the driver's, even if he has looked at another one meanwhile. */
  isHis(): boolean
  onConfirmed(): void
}

async function upload(files: readonly ProofFile[], { kind, job }: Handover): Promise<string | undefined> {
  const endWait = ProgressDialog.show()
  try {
    const addresses: string[] = []
    for (const file of files) addresses.push(await uploadImageOnS3(file, kind, 'driver', job.id))
    return addresses.join(',')
  } catch {
    // The upload itself has told the driver why it failed.
    return undefined
  } finally {
    endWait()
  }
}

/** Closes the proof and its signature pad, because the job is over and nobody needs them any more. */
export function closeProof(): void {
  for (const screen of openScreens())
    if (screen.name === 'ParcelSelectImage' || screen.name === 'ESignature') NavigationService.close(screen)
}

/** While the driver takes or hands over the goods, no ride takes his screen, also if the page ends at the camera. */
const noteProving = (name: JobName): void => noteAtOnce(name, { provingAt: phoneTime() })

/**
 * Asks the driver for the proof of a handover, and uploads the pictures. It resolves to what is sent with the step, or
 * to nothing if an upload fails: the next try then begins with the proof that he has already given. If he leaves the
 * screen, it never resolves.
 */
export async function takeProof(handover: Handover): Promise<StepFields | undefined> {
  const { kind, name, job, status, isSingle, isRunning, isHis, onConfirmed } = handover
  const step = [kind, job.id, statusIn(name, job), status].join()
  const draft = await readProof(step)
  if (!isRunning()) return undefined
  noteProving(name)

  const { files, notes } = await new Promise<{ files: ProofFile[]; notes?: string }>(resolve => {
    NavigationService.navigate('ParcelSelectImage', {
      trip: job,
      draft,
      onChange(gathered) {
        if (!isHis()) return
        noteProving(name)
        keepProof(name, step, gathered)
      },
      onGiveUp: () => endProving(name),
      onSubmitClicked: file => resolve({ files: [file] }),
      onAllSubmit: isSingle
        ? undefined
        : (photo, signature, notes) => resolve({ files: [photo, signature], notes }),
    })
  })
  if (!isHis()) return undefined
  // From now on the step counts: the driver drives off while the pictures are still being sent.
  onConfirmed()
  // At the end of the job he first has to see what to collect.
  const isPickup = status === STATUS_IN_PROGRESS
  if (isPickup) note(name, { provingAt: undefined })
  const image_url = await upload(files, handover)
  if (isPickup && image_url) takeNextTrip()
  // He has to press once more, unless another job has his screen by now.
  else if (isPickup && isRunning()) noteProving(name)
  return image_url ? { image_url, ...(notes !== undefined && { notes }) } : undefined
}
