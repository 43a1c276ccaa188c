/**
 * Keeps the phone's screen on, because the page stops working when it goes dark. The browser ends this whenever the
 * page is hidden, and may refuse it until the next touch. So the page asks again when it shows again, and at each
 * touch. Returns a function that stops it.
 */
export function keepScreenOn(): () => void {
  const wish = new AbortController()
  const { signal } = wish
  let lock: WakeLockSentinel | undefined
  let isAsking = false

  async function take(): Promise<void> {
    if (document.hidden || isAsking || lock?.released === false) return
    isAsking = true
    lock = await navigator.wakeLock?.request('screen').catch(() => undefined)
    isAsking = false
    if (signal.aborted) lock?.release()
  }

  for (const type of ['visibilitychange', 'pointerup'])
    document.addEventListener(type, take, { signal, capture: true })
  take()
  return () => {
    wish.abort()
    lock?.release()
  }
}
