import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import QRCode from 'qrcode'

/** The token whose QR code is held before the camera of every journey's phone. */
export const SHOWN_TOKEN = '4711'

const [WIDTH, HEIGHT] = [320, 240]

/** Pixels to each side of one square of the code. */
const SQUARE = 8

/** A film of one picture, in the uncompressed format that Chromium can play in place of a camera. */
function filmOf(text: string): Buffer {
  const { modules } = QRCode.create(text)
  const squareAt = (pixel: number, side: number) => Math.floor((pixel - side / 2) / SQUARE + modules.size / 2)
  const brightness = Uint8Array.from({ length: WIDTH * HEIGHT }, (_, pixel) => {
    const [row, column] = [squareAt(Math.floor(pixel / WIDTH), HEIGHT), squareAt(pixel % WIDTH, WIDTH)]
    const isInCode = [row, column].every(square => square >= 0 && square < modules.size)
    return isInCode && modules.get(row, column) ? 16 : 235
  })
  const noColour = Buffer.alloc((WIDTH * HEIGHT) / 2, 128)
  const header = `YUV4MPEG2 W${WIDTH} H${HEIGHT} F5:1 Ip A1:1 C420jpeg\nFRAME\n`
  return Buffer.concat([Buffer.from(header), brightness, noColour])
}

/** The arguments with which a browser has this camera. A page still needs the permission to use it. */
export async function createCamera() {
  const folder = await mkdtemp(join(tmpdir(), 'camera-'))
  const film = join(folder, 'token.y4m')
  await writeFile(film, filmOf(`Taxi:#${SHOWN_TOKEN}`))
  return {
    args: ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${film}`],
    remove: () => rm(folder, { recursive: true }),
  }
}
