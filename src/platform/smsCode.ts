import { device } from './device'

// TypeScript does not know this kind of credential yet.
type CodeRequest = CredentialRequestOptions & { otp: { transport: ['sms'] } }
type CodeMessage = Credential & { code?: string }

/**
 * Waits for the next SMS with a four-digit code and, if the driver agrees, returns the code. `undefined` if he does not
 * agree, if the browser cannot read messages, or after `signal` has aborted.
 */
export async function readSmsCode(signal: AbortSignal): Promise<string | undefined> {
  if (!device.isAndroid || !('OTPCredential' in window)) return undefined
  const request: CodeRequest = { otp: { transport: ['sms'] }, signal }
  try {
    const message: CodeMessage | null = await navigator.credentials.get(request)
    return /(?<!\d)\d{4}(?!\d)/.exec(message?.code ?? '')?.[0]
  } catch {
    // The driver refused, or has left the screen. He can still type the code himself.
    return undefined
  }
}
