/**
 * Waits until the next frame has been drawn, and then calls `act`, which would have delayed it. Returns a function that
 * cancels the call.
 */
export function onceDrawn(act: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const frame = requestAnimationFrame(() => {
    timer = setTimeout(act)
  })
  return () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
}
