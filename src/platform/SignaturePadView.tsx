import { type Ref, useEffect, useImperativeHandle, useRef } from 'react'
import SignaturePad from 'signature_pad'

export type SignaturePadRef = {
  clear(): void
  /** The drawing as a PNG in Base64. `undefined` while the pad is blank: an empty picture is no signature. */
  save(): string | undefined
}

/** Fills its parent with an area on which the customer signs with a finger. */
export function SignaturePadView({ label, ref }: { label: string; ref: Ref<SignaturePadRef> }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const pad = useRef<SignaturePad>(undefined)

  useEffect(() => {
    const surface = canvas.current
    if (!surface) return
    const drawn = new SignaturePad(surface, { backgroundColor: 'white', minWidth: 1, maxWidth: 3 })
    pad.current = drawn
    // Without this, the browser takes a line drawn quickly for a swipe and scrolls on. The next tap would only stop that.
    surface.addEventListener('touchmove', event => event.preventDefault(), { passive: false })
    // A canvas loses its drawing when its size changes, for example when the phone is turned. So it is drawn again.
    const sizes = new ResizeObserver(() => {
      const ratio = Math.min(devicePixelRatio, 2)
      surface.width = surface.offsetWidth * ratio
      surface.height = surface.offsetHeight * ratio
      surface.getContext('2d')?.scale(ratio, ratio)
      drawn.redraw()
    })
    sizes.observe(surface)
    return () => {
      sizes.disconnect()
      drawn.off()
    }
  }, [])

  useImperativeHandle(ref, () => ({
    clear: () => pad.current?.clear(),
    save: () => (pad.current?.isEmpty() ? undefined : pad.current?.toDataURL().split(',')[1]),
  }))

  return (
    <canvas
      ref={canvas}
      role="img"
      data-signature
      aria-label={label}
      style={{ position: 'absolute', width: '100%', height: '100%' }}
    />
  )
}
