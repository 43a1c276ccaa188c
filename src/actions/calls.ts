import { Linking } from 'react-native'

/** Nothing is said when the phone cannot: the driver sees it by himself. */
async function open(address: string): Promise<void> {
  try {
    await Linking.canOpenURL(address)
    await Linking.openURL(address)
  } catch (error) {
    console.log('Not opened', error)
  }
}

type Reachable = { dial_code?: string | number | null; phone_number?: string | number | null }

/** Where somebody is reached by telephone; empty where nobody has told his number. */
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
