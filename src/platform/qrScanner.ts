import readerAddress from 'zxing-wasm/reader/zxing_reader.wasm?url'

type Detector = { detect(picture: HTMLVideoElement): Promise<{ rawValue: string }[]> }
type DetectorClass = {
  new (options: { formats: 'qr_code'[] }): Detector
  getSupportedFormats(): Promise<readonly string[]>
}

/** Milliseconds until the next picture is read: after one without a code, and after one with a code. */
const PAUSE = { empty: 150, read: 1000 }

/**
 * The browser's own QR reader, if it has one. Otherwise that of a package. It is large, so it is loaded only now, from
 * our own server.
 */
async function openDetector(): Promise<Detector> {
  const Own = (globalThis as { BarcodeDetector?: DetectorClass }).BarcodeDetector
  if (Own && (await Own.getSupportedFormats()).includes('qr_code')) return new Own({ formats: ['qr_code'] })
  const { BarcodeDetector, prepareZXingModule } = await import('barcode-detector/ponyfill')
  await prepareZXingModule({ overrides: { locateFile: () => readerAddress }, fireImmediately: true })
  return new BarcodeDetector({ formats: ['qr_code'] })
}

export type Scanner = { setTorch(isOn: boolean): void }

/**
 * Shows the rear camera's picture in the element and reports each QR code in it, until the signal aborts. Rejects if the
 * driver refuses the camera, if there is none, or if the reader cannot be loaded. The camera is off then.
 */
export async function scanQrCodes(
  video: HTMLVideoElement,
  onCode: (text: string) => void,
  signal: AbortSignal,
): Promise<Scanner> {
  const stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } })
  const [camera] = stream.getVideoTracks()
  signal.addEventListener('abort', () => camera?.stop())

  async function look(detector: Detector): Promise<void> {
    // Fails while the camera is still starting and has no picture.
    const [code] = await detector.detect(video).catch(() => [])
    if (signal.aborted) return
    if (code) onCode(code.rawValue)
    setTimeout(look, code ? PAUSE.read : PAUSE.empty, detector)
  }

  try {
    signal.throwIfAborted()
    video.srcObject = stream
    look(await openDetector())
  } catch (error) {
    camera?.stop()
    throw error
  }

  return {
    setTorch(torch) {
      // Fails on the many cameras that have no light.
      camera?.applyConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] }).catch(() => {})
    },
  }
}
