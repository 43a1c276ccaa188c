import { randomId } from './randomId'
import { readTabNote, writeTabNote } from './tabNotes'

/** A photo to be shown and uploaded. It is plain data, so the store can keep it. */
export type PickedImage = { uri: string; fileName: string; base64: string }

export type CameraType = 'front' | 'back'

const LONGEST_SIDE = 2048
const QUALITY = 0.3
const MOST_BYTES = 500_000

/** Removes the metadata that the browser itself writes into a JPEG. Takes and returns the bytes as a text. */
function withoutNotes(jpeg: string): string {
  const isNote = (marker: number) => marker >= 0xe0 && marker <= 0xef
  const after = (start: number) => start + 2 + jpeg.charCodeAt(start + 2) * 256 + jpeg.charCodeAt(start + 3)
  let end = 2
  while (isNote(jpeg.charCodeAt(end + 1))) end = after(end)
  // Keep the first block if it is the one that only names the format.
  return jpeg.slice(0, jpeg.charCodeAt(3) === 0xe0 ? after(2) : 2) + jpeg.slice(end)
}

/** Draws the picture again as a small JPEG in Base64. That drops its metadata, such as where it was taken. */
function asJpeg(picture: ImageBitmap, longestSide: number): string {
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(picture.width * scale))
  canvas.height = Math.max(1, Math.round(picture.height * scale))
  const context = canvas.getContext('2d')
  if (!context) throw new Error('The phone has no memory left for the photo')
  // Without a white ground, transparent parts would turn black.
  context.fillStyle = 'white'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const jpeg = withoutNotes(atob(canvas.toDataURL('image/jpeg', QUALITY).split(',')[1] ?? ''))
  return jpeg.length < MOST_BYTES ? btoa(jpeg) : asJpeg(picture, longestSide * 0.8)
}

/** Makes a photo from the two fields that are kept of it. */
export const photoOf = ({ fileName, base64 }: Pick<PickedImage, 'fileName' | 'base64'>): PickedImage => ({
  uri: `data:image/jpeg;base64,${base64}`,
  fileName,
  base64,
})

/** Reads a picture file as a small upright JPEG. Rejects if the file is not a picture. */
export async function readPhoto(file: Blob): Promise<PickedImage> {
  const picture = await createImageBitmap(file, { imageOrientation: 'from-image' })
  try {
    // A random name: cameras give every photo the same one, so two drivers who upload in the same second would overwrite
    // each other's photo.
    return photoOf({ fileName: `${randomId()}.jpg`, base64: asJpeg(picture, LONGEST_SIDE) })
  } finally {
    picture.close()
  }
}

/**
 * Kept while the camera is open. If it is still there at the next start, the phone was short of memory and ended the
 * page.
 */
const CAMERA_NOTE = 'camera'
let hasEndedPage = readTabNote(CAMERA_NOTE) !== null

/**
 * Whether the phone ended the page while the camera was open, so that the photo was lost. The next photo would be lost
 * too.
 */
export const losesCameraPhotos = (): boolean => hasEndedPage

/**
 * Opens the given camera, or else the gallery. Resolves with `undefined` if the driver cancels. The browser allows it
 * only right after a touch.
 */
export function choosePhoto(camera?: CameraType): Promise<File | undefined> {
  const input = Object.assign(document.createElement('input'), {
    type: 'file',
    accept: 'image/*',
    hidden: true,
  })
  if (camera) input.setAttribute('capture', camera === 'front' ? 'user' : 'environment')
  // The input must be part of the page: Safari may otherwise drop it while the camera is open.
  document.body.append(input)
  if (camera) writeTabNote(CAMERA_NOTE, camera)
  return new Promise(resolve => {
    for (const event of ['change', 'cancel'])
      input.addEventListener(event, () => {
        if (camera) {
          hasEndedPage = false
          writeTabNote(CAMERA_NOTE, null)
        }
        resolve(input.files?.[0])
        input.remove()
      })
    input.click()
  })
}
