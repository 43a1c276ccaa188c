import type { Id } from '#/base/ids'
import { getPrefixForProfile, getPrefixForTaxi } from '#/config/codes/objectKeys'
import { keepAsker, rememberAsker } from '#/core/navigation/asker'
import { objectStore, StoreRefusal } from '#/platform/objectStore'
import { serverTime } from '#/platform/phoneClock'
import { noteUnsaved } from '#/platform/unsaved'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'

/** What a picture shows, and to whom it belongs. Only the kinds whose keys contain them need the ids. */
type Subject = [
  kind: 'profile' | 'document' | 'parcel' | 'cargo' | 'food',
  ownerType: 'driver' | 'vehicle',
  ownerId?: Id,
  documentTypeId?: Id,
]

export function getS3FileName(
  fileName: string,
  ...[kind, ownerType, ownerId, documentTypeId]: Subject
): string {
  // A slash in the name would lead into another owner's folder.
  const name = fileName.replaceAll('/', '_')
  const stamped = `${Math.floor(serverTime() / 1000)}${name}`
  if (kind === 'profile') return getPrefixForProfile(kind, ownerType) + stamped
  if (kind !== 'document') return getPrefixForTaxi(kind, ownerId) + stamped
  const point = name.lastIndexOf('.')
  const extension = point > 0 ? name.slice(point) : ''
  return `${getPrefixForProfile(kind, ownerType)}${ownerId}/document_${documentTypeId}${extension}`
}

/** A header takes only plain ASCII, and a quote or a backslash would end the name early. */
const dispositionOf = (key: string) =>
  `inline;filename="${key.replace(/[^ -~]+|["\\]/g, signs => encodeURIComponent(signs))}"`

/** Milliseconds until the driver sees the progress of an upload, and until he is told that it has stopped. */
const SOON = 3000
const STANDSTILL = 30_000

type ForAsker = ReturnType<typeof rememberAsker>

/** Why the driver ends an upload. */
const TRY_ANEW = 'try anew'
const GIVE_UP = 'give up'

/** Shows on the application's spinner how far an upload is, with buttons to cancel it or to try anew. */
function followUpload(stop: AbortController, forAsker: ForAsker) {
  let percent = 0
  let isShown = false
  let standstill: ReturnType<typeof setTimeout>
  const button = (title: string, reason: string) => ({ title, onPress: () => stop.abort(reason) })

  function show(hasStopped: boolean): void {
    isShown = true
    const text = hasStopped ? Strings.photo_has_stopped : Strings.photo_on_its_way
    const message = Strings.formatString(text, percent)
    const retry = hasStopped ? [button(Strings.retry, TRY_ANEW)] : []
    forAsker(() => ProgressDialog.show({ message, buttons: [...retry, button(Strings.btnCANCEL, GIVE_UP)] }))
  }
  function expectMovement(): void {
    clearTimeout(standstill)
    standstill = setTimeout(() => show(true), STANDSTILL)
  }

  const soon = setTimeout(() => show(false), SOON)
  expectMovement()
  return {
    onProgress(share: number): void {
      percent = Math.floor(share * 100)
      expectMovement()
      if (isShown) show(false)
    },
    end(): void {
      clearTimeout(soon)
      clearTimeout(standstill)
      // The caller may have more to do, so the plain spinner stays.
      if (isShown) forAsker(() => ProgressDialog.show())
    },
  }
}

/** Uploads a photo without a time limit. On a weak connection only the driver can know whether to wait for it. */
async function put(
  key: string,
  content: Parameters<typeof objectStore.put>[1],
  forAsker: ForAsker,
): Promise<string> {
  const stop = new AbortController()
  const { onProgress, end } = followUpload(stop, forAsker)
  try {
    return await objectStore.put(key, content, { signal: stop.signal, onProgress })
  } catch (error) {
    if (stop.signal.reason !== TRY_ANEW) throw stop.signal.reason ?? error
  } finally {
    end()
  }
  return put(key, content, forAsker)
}

type Picture = { fileName: string; base64?: string }

async function upload({ fileName, base64 = '' }: Picture, subject: Subject): Promise<string> {
  const forAsker = rememberAsker()
  const key = getS3FileName(fileName, ...subject)
  // Usually the bucket exists already, and the key pair may not be allowed to create one.
  await objectStore.createBucket().catch(() => {})
  try {
    const body = Uint8Array.from(atob(base64), sign => sign.charCodeAt(0))
    const headers = {
      'Content-Type': 'image/jpeg',
      'Content-Disposition': dispositionOf(key),
      'X-Amz-Acl': 'public-read',
    }
    return await put(key, { body, headers }, forAsker)
  } catch (error) {
    if (error === GIVE_UP) throw error
    const message = (error instanceof StoreRefusal && error.message) || Strings.something_went_wrong
    showErrorToast(message)
    throw message
  }
}

/**
 * Stores a picture and resolves with its address. The caller shows the spinner. A failure is shown as a toast, and the
 * promise rejects with its text. It also rejects if the driver gives up. By then he may be on another screen, so what
 * the caller shows next belongs to the screen that has asked.
 */
export const uploadImageOnS3 = (picture: Picture, ...subject: Subject): Promise<string> =>
  keepAsker(upload(picture, subject).finally(noteUnsaved()))
