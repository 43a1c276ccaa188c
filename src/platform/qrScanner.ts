import readerAddress from 'zxing-wasm/reader/zxing_reader.wasm?url'

type Detector = { detect(picture: HTMLVideoElement): Promise<{ rawValue: string }[]> }
type DetectorClass = {
  new (options: { formats: 'qr_code'[] }): Detector
  getSupportedFormats(): Promise<readonly string[]>
}

/** Milliseconds until the next look: after one that found nothing, and after a code. */
const PAUSE = { empty: 150, read: 1000 }

/** The browser's own reader where it has one. The other one is large, and is loaded only here, from our own server. */
async function openDetector(): Promise<Detector> {
  const Own = (globalThis as { BarcodeDetector?: DetectorClass }).BarcodeDetector
  if (Own && (await Own.getSupportedFormats()).includes('qr_code')) return new Own({ formats: ['qr_code'] })
  const { BarcodeDetector, prepareZXingModule } = await import('barcode-detector/ponyfill')
  await prepareZXingModule({ overrides: { locateFile: () => readerAddress }, fireImmediately: true })
  return new BarcodeDetector({ formats: ['qr_code'] })
}

export type Scanner = { setTorch(isOn: boolean): void }

/**
 * Shows the rear camera in the element and reports the QR codes that it sees, until the signal ends it. Rejects, with
 * the camera off, when the camera is refused or missing or the reader cannot be loaded.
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
    // A camera that is still starting has no picture to read.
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
      // Many cameras have none.
      camera?.applyConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] }).catch(() => {})
    },
  }
}
