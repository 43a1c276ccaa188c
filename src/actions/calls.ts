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

type PhoneNumber = string | number | null | undefined

/** Opens the dialler with a number. */
export function dialCall(number: PhoneNumber): void {
  if (number) open(`tel:${String(number).trim()}`)
}

/** Opens a new text message to a number. */
export function openSmsApp(number: PhoneNumber): void {
  if (number) open(`sms:${String(number).replace('+', '').trim()}`)
}
