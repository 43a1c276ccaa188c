import { useEffect, useEffectEvent } from 'react'
import { readSmsCode } from '#/platform/smsCode'

const DELAY = 800

/**
 * Reads the code from the text message and fills it in. `onSeen` follows a moment later, once the driver has seen the
 * code.
 */
export function useSmsCode(onArrived: (code: string) => void, onSeen: (code: string) => void): void {
  const arrive = useEffectEvent(onArrived)
  const goOn = useEffectEvent(onSeen)
  useEffect(() => {
    const closed = new AbortController()
    let timer: ReturnType<typeof setTimeout>
    readSmsCode(closed.signal).then(code => {
      if (!code || closed.signal.aborted) return
      arrive(code)
      timer = setTimeout(() => goOn(code), DELAY)
    })
    return () => {
      closed.abort()
      clearTimeout(timer)
    }
  }, [])
}
