import { device } from './device'

// Not known to the types of a page's credentials.
type CodeRequest = CredentialRequestOptions & { otp: { transport: ['sms'] } }
type CodeMessage = Credential & { code?: string }

/**
 * Waits for the next message with a four-digit code, which the driver lets the page read. Where the browser cannot
 * read messages nothing ever comes; `signal` ends the waiting.
 */
export async function readSmsCode(signal: AbortSignal): Promise<string | undefined> {
  if (!device.isAndroid || !('OTPCredential' in window)) return undefined
  const request: CodeRequest = { otp: { transport: ['sms'] }, signal }
  try {
    const message: CodeMessage | null = await navigator.credentials.get(request)
    return /(?<!\d)\d{4}(?!\d)/.exec(message?.code ?? '')?.[0]
  } catch {
    // He refused, or the screen has closed: he types the code himself.
    return undefined
  }
}
