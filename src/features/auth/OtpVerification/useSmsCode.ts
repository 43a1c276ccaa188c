import { useEffect, useEffectEvent } from 'react'
import { readSmsCode } from '#/platform/smsCode'

const DELAY = 800

/** Fills in the code from the message that brings it, and goes on once the driver has seen it. */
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
