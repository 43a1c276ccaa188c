import { Linking } from 'react-native'

/** Milliseconds that another application has to take the screen. */
const LONGEST_START = 3000

/**
 * Opens an address in the application that it belongs to, and rejects when the phone has none. All that a page sees of
 * another application is that it takes the screen.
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
