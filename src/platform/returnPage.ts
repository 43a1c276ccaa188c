import { isSidelined } from './pageLock'
import { siteAddress } from './siteAddress'

/** The application's own page to which gateways, banks and the platform can send a driver who has paid. */
export const returnPage = (): string => new URL('returned.html', siteAddress()).href

/**
 * Calls back when that page has opened, also where the application cannot see it: in a window that a bank has opened or
 * cut off, or in a frame of a gateway's page. The page then closes itself, if it can. Returns a function that unsubscribes.
 */
export function followReturns(onReturn: () => void): () => void {
  const channel = new BroadcastChannel('payment')
  function hear({ data }: MessageEvent<unknown>): void {
    if (data !== 'returned' || isSidelined()) return
    channel.postMessage('heard')
    onReturn()
  }
  channel.onmessage = hear
  window.addEventListener('message', hear)
  return () => {
    channel.close()
    window.removeEventListener('message', hear)
  }
}
