import { Linking } from 'react-native'

/** Milliseconds that the other application has to open. */
const LONGEST_START = 3000

/**
 * Opens an address in the application that it belongs to. Rejects if the phone has none. The only sign of another
 * application is that this page loses the focus or is hidden, so that is what it waits for.
 */
export async function openApplication(address: string): Promise<void> {
  const listening = new AbortController()
  const { signal } = listening
  const left = new Promise<boolean>(resolve => {
    window.addEventListener('blur', () => resolve(true), { signal })
    document.addEventListener('visibilitychange', () => resolve(true), { signal })
    setTimeout(() => resolve(false), LONGEST_START)
  })
  try {
    await Linking.openURL(address)
    if (!(await left)) throw new Error(`No application opens ${address}`)
  } finally {
    listening.abort()
  }
}
