import { Linking } from 'react-native'
import { device } from '#/platform/device'
import { androidPackage, appStorePage } from '#/rules/storePages'

const getAddress = () => (device.isAndroid ? `market://details?id=${androidPackage()}` : appStorePage())

/** Lets the driver rate the application. Where the phone has no store, nothing happens. */
export async function openStorePage(): Promise<void> {
  try {
    const address = getAddress()
    if (await Linking.canOpenURL(address)) await Linking.openURL(address)
  } catch (error) {
    console.log('The store page does not open', error)
  }
}
