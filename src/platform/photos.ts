import { randomId } from './randomId'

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
function asJpeg(picture: HTMLImageElement, longestSide: number): string {
  const { naturalWidth: width, naturalHeight: height } = picture
  const scale = Math.min(1, longestSide / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width * scale))
  canvas.height = Math.max(1, Math.round(height * scale))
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

/**
 * Reads a picture file as a small upright JPEG. Rejects if the file is not a picture.
 *
 * All browsers draw an image element upright. They read a large file only at about the size at which it is drawn, so do
 * not call the element's `decode`, which needs memory for the full size.
 */
export async function readPhoto(file: Blob): Promise<PickedImage> {
  const picture = new Image()
  const address = URL.createObjectURL(file)
  try {
    await new Promise((resolve, reject) => {
      Object.assign(picture, { onload: resolve, onerror: reject, src: address })
    })
    // A random name: cameras give every photo the same one, so two drivers who upload in the same second would overwrite
    // each other's photo.
    return photoOf({ fileName: `${randomId()}.jpg`, base64: asJpeg(picture, LONGEST_SIDE) })
  } finally {
    URL.revokeObjectURL(address)
  }
}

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
  return new Promise(resolve => {
    for (const event of ['change', 'cancel'])
      input.addEventListener(event, () => {
        resolve(input.files?.[0])
        input.remove()
      })
    input.click()
  })
}
