import { randomId } from './randomId'
import { readTabNote, writeTabNote } from './tabNotes'

/** A photo as it is shown and uploaded. It is plain data, so it can be kept in the store. */
export type PickedImage = { uri: string; fileName: string; base64: string }

export type CameraType = 'front' | 'back'

const LONGEST_SIDE = 2048
const QUALITY = 0.3
const MOST_BYTES = 500_000

/** Takes a JPEG's bytes as a text, and drops the notes that the browser itself writes before the picture. */
function withoutNotes(jpeg: string): string {
  const isNote = (marker: number) => marker >= 0xe0 && marker <= 0xef
  const after = (start: number) => start + 2 + jpeg.charCodeAt(start + 2) * 256 + jpeg.charCodeAt(start + 3)
  let end = 2
  while (isNote(jpeg.charCodeAt(end + 1))) end = after(end)
  // The first one, if it is there, only names the format.
  return jpeg.slice(0, jpeg.charCodeAt(3) === 0xe0 ? after(2) : 2) + jpeg.slice(end)
}

/** Draws the picture anew, which leaves its place and all other metadata behind, and gives it in Base64. */
function asJpeg(picture: ImageBitmap, longestSide: number): string {
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(picture.width * scale))
  canvas.height = Math.max(1, Math.round(picture.height * scale))
  const context = canvas.getContext('2d')
  if (!context) throw new Error('The phone has no memory left for the photo')
  // What is transparent would turn black.
  context.fillStyle = 'white'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const jpeg = withoutNotes(atob(canvas.toDataURL('image/jpeg', QUALITY).split(',')[1] ?? ''))
  return jpeg.length < MOST_BYTES ? btoa(jpeg) : asJpeg(picture, longestSide * 0.8)
}

/** The photo of which only these two are kept. */
export const photoOf = ({ fileName, base64 }: Pick<PickedImage, 'fileName' | 'base64'>): PickedImage => ({
  uri: `data:image/jpeg;base64,${base64}`,
  fileName,
  base64,
})

/** Rejects for a file that is no picture. */
export async function readPhoto(file: Blob): Promise<PickedImage> {
  const picture = await createImageBitmap(file, { imageOrientation: 'from-image' })
  try {
    // Cameras give every photo the same name, under which two drivers' uploads of one second would meet.
    return photoOf({ fileName: `${randomId()}.jpg`, base64: asJpeg(picture, LONGEST_SIDE) })
  } finally {
    picture.close()
  }
}

/** Noted while the camera is open, over which a phone short of memory may end the page. */
const CAMERA_NOTE = 'camera'
let hasEndedPage = readTabNote(CAMERA_NOTE) !== null

/** Whether the last photo was lost in that way, and the next would be. */
export const losesCameraPhotos = (): boolean => hasEndedPage

/** Opens a camera or, without one, the gallery; resolves with nothing when the driver cancels. It needs a fresh touch. */
export function choosePhoto(camera?: CameraType): Promise<File | undefined> {
  const input = Object.assign(document.createElement('input'), {
    type: 'file',
    accept: 'image/*',
    hidden: true,
  })
  if (camera) input.setAttribute('capture', camera === 'front' ? 'user' : 'environment')
  // Safari forgets an input that is not in the page while the camera is open.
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
