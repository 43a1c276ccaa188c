import type { ShareContent, ShareOptions, ShareStatic } from 'react-native'
import { Alert } from './Alert'

const sharedAction = 'sharedAction'
const dismissedAction = 'dismissedAction'

async function copy(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    // The driver has refused it, or there is no clipboard because the page came without https.
    return false
  }
}

/** Opens the phone's share sheet. If the browser has none, the text is copied and shown. */
async function share({ title, message, url }: ShareContent, { dialogTitle, subject }: ShareOptions = {}) {
  const heading = subject ?? title
  if (!navigator.share) {
    const text = [message, url].filter(Boolean).join('\n')
    const isCopied = await copy(text)
    Alert.alert(dialogTitle ?? heading ?? 'Share', isCopied ? `${text}\n\nCopied to the clipboard.` : text)
    return { action: isCopied ? sharedAction : dismissedAction } as const
  }
  try {
    await navigator.share({ title: heading, text: message, url })
    return { action: sharedAction } as const
  } catch (error) {
    if (error instanceof DOMException && error.name === 'AbortError')
      return { action: dismissedAction } as const
    throw error
  }
}

export const Share: ShareStatic = { share, sharedAction, dismissedAction }
