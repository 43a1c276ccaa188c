import { useEffect, useEffectEvent, useRef } from 'react'
import { type Scanner, scanQrCodes } from './qrScanner'

type Props = {
  onCode: (text: string) => void
  onOpen: (scanner: Scanner) => void
  onFailure: () => void
}

/** Fills its parent with the rear camera's picture, and reports each QR code that it reads there. */
export function QrScannerView(props: Props) {
  const video = useRef<HTMLVideoElement>(null)
  const onCode = useEffectEvent(props.onCode)
  const onOpen = useEffectEvent(props.onOpen)
  const onFailure = useEffectEvent(props.onFailure)
  useEffect(() => {
    if (!video.current) return
    const closing = new AbortController()
    scanQrCodes(video.current, text => onCode(text), closing.signal).then(
      scanner => onOpen(scanner),
      () => closing.signal.aborted || onFailure(),
    )
    return () => closing.abort()
  }, [])
  return <video ref={video} autoPlay muted playsInline style={picture} />
}

const picture = { position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' } as const
