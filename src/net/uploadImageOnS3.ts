import type { Id } from '#/base/ids'
import { getPrefixForProfile } from '#/config/codes/objectKeys'
import { objectStore, StoreRefusal } from '#/platform/objectStore'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'

/** What a picture shows and whose it is. The ids are needed only by the kinds whose keys hold them. */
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
  const stamped = `${Math.floor(Date.now() / 1000)}${name}`
  if (kind === 'profile') return getPrefixForProfile(kind, ownerType) + stamped
  if (kind !== 'document') return getPrefixForProfile(kind, ownerId) + stamped
  const point = name.lastIndexOf('.')
  const extension = point > 0 ? name.slice(point) : ''
  return `${getPrefixForProfile(kind, ownerType)}${ownerId}/document_${documentTypeId}${extension}`
}

/** A header takes only plain ASCII, and a quote or a backslash would end the name early. */
const dispositionOf = (key: string) =>
  `inline;filename="${key.replace(/[^ -~]+|["\\]/g, signs => encodeURIComponent(signs))}"`

/** Stores a picture and resolves with its address. A failure is shown as a toast, and rejects with that text. */
export async function uploadImageOnS3(
  { fileName, base64 = '' }: { fileName: string; base64?: string },
  ...subject: Subject
): Promise<string> {
  const key = getS3FileName(fileName, ...subject)
  // The bucket is usually there, and the key pair may not be allowed to make one.
  await objectStore.createBucket().catch(() => {})
  try {
    return await objectStore.put(key, {
      body: Uint8Array.from(atob(base64), sign => sign.charCodeAt(0)),
      headers: {
        'Content-Type': 'image/jpeg',
        'Content-Disposition': dispositionOf(key),
        'X-Amz-Acl': 'public-read',
      },
    })
  } catch (error) {
    const message = (error instanceof StoreRefusal && error.message) || Strings.something_went_wrong
    showErrorToast(message)
    throw message
  }
}
