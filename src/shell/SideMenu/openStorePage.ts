import { Linking } from 'react-native'
import { device } from '#/platform/device'
import { androidPackage, appStorePage } from '#/rules/storePages'

const getAddress = () => (device.isAndroid ? `market://details?id=${androidPackage()}` : appStorePage())

/** Opens the application's store page, where the driver can rate it. Nothing happens on a phone without a store. */
export async function openStorePage(): Promise<void> {
  try {
    const address = getAddress()
    if (await Linking.canOpenURL(address)) await Linking.openURL(address)
  } catch (error) {
    console.log('The store page does not open', error)
  }
}
