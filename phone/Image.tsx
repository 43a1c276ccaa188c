import { useState } from 'react'
import type { ImageProps, ImageURISource } from 'react-native'
import { Image as WebImage } from 'react-native-web'

/** Milliseconds until a lost picture is asked for again. Each pause is twice as long as the last, up to a limit. */
const FIRST_PAUSE = 2000
const LONGEST_PAUSE = 30_000

/** The lost pictures that are being asked for again, by their addresses. */
const missing = new Map<string, Promise<void>>()

async function askAgain(address: string): Promise<void> {
  for (let pause = FIRST_PAUSE; ; pause = Math.min(pause * 2, LONGEST_PAUSE)) {
    await new Promise(resolve => setTimeout(resolve, pause))
    try {
      await WebImage.prefetch(address)
      missing.delete(address)
      return
    } catch {}
  }
}

function untilThere(address: string): Promise<void> {
  const asking = missing.get(address) ?? askAgain(address)
  missing.set(address, asking)
  return asking
}

/** Whether a picture comes with the application. The address of any other one begins with the name of a server. */
const isOwn = (address: string) => /^\.?\/(?!\/)/.test(address)

/**
 * A browser asks for a picture only once. If the network has lost one of the application's own, this asks for it until
 * it is there. Another one may not exist at all, such as a rider's photo.
 */
function RepeatedImage({ source, onError, ...props }: ImageProps) {
  const [lost, setLost] = useState({ address: '', isMissing: false })
  const { uri: address = '', ...size } = (source ?? {}) as ImageURISource
  const wasLost = !!address && address === lost.address

  function repeat(): void {
    if (!isOwn(address)) return
    setLost({ address, isMissing: true })
    untilThere(address).then(() =>
      setLost(latest => (latest.address === address ? { address, isMissing: false } : latest)),
    )
  }

  return (
    <WebImage
      {...props}
      // Without an address for a while, the browser is asked anew. The place stays as large as the picture.
      {...(wasLost && { defaultSource: size })}
      source={wasLost && lost.isMissing ? undefined : source}
      onError={event => {
        onError?.(event)
        repeat()
      }}
    />
  )
}

export const Image = Object.assign(RepeatedImage, WebImage)
