import { Linking } from 'react-native'

/**
 * Opens the phone's application for this address. If the phone has none, no error is shown: the driver sees that
 * nothing opens.
 */
async function open(address: string): Promise<void> {
  try {
    await Linking.canOpenURL(address)
    await Linking.openURL(address)
  } catch (error) {
    console.log('Not opened', error)
  }
}

type Reachable = { dial_code?: string | number | null; phone_number?: string | number | null }

/** Somebody's phone number with its dial code. Empty if it is not known. */
export const phoneNumberOf = (somebody: Reachable | null | undefined): string =>
  somebody?.phone_number ? `${somebody.dial_code ?? ''}${somebody.phone_number}` : ''

type PhoneNumber = string | number | null | undefined

/** Opens the dialler with a number. */
export function dialCall(number: PhoneNumber): void {
  if (number) open(`tel:${String(number).trim()}`)
}

/** Opens a new text message to a number. */
export function openSmsApp(number: PhoneNumber): void {
  if (number) open(`sms:${String(number).replace('+', '').trim()}`)
}
