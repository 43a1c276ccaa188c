import { isSidelined } from './pageLock'
import { randomId } from './randomId'
import { siteAddress } from './siteAddress'
import { writeTabNote } from './tabNotes'

/** The application's own page to which gateways, banks and the platform can send a driver who has paid. */
export const returnPage = (): string => new URL('returned.html', siteAddress()).href

/**
 * Calls back when that page has opened, also where the application cannot see it: in a window that a bank has opened or
 * cut off, or in a frame of a gateway's page. `from` is the address that has sent the driver there, or empty. The page
 * then closes itself, if it can. Returns a function that unsubscribes.
 */
export function followReturns(onReturn: (from: string) => void): () => void {
  const channel = new BroadcastChannel('payment')
  // A window that the application opens gets a copy of the tab's notes. So if that of an earlier payment comes back only
  // now, it does not end this one.
  const page = randomId()
  writeTabNote('payment-page', page)

  function hear({ data }: MessageEvent<unknown>): void {
    const [word, itsPage, from = ''] = String(data).split(' ')
    if (word !== 'returned' || (itsPage && itsPage !== page) || isSidelined()) return
    channel.postMessage('heard')
    onReturn(from)
  }
  channel.onmessage = hear
  window.addEventListener('message', hear)
  return () => {
    channel.close()
    window.removeEventListener('message', hear)
  }
}
