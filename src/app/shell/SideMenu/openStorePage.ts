/*
 * Builds the store address for the platform and opens it only if the phone reports that it can.
 */
import { Linking } from 'react-native'
import { BuildSettings } from '#/base/BuildSettings'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { device } from '#/platform/device'

const APP_STORE = 'https://apps.apple.com'

/**
 * `||` rather than `??` makes an empty application id, too, fall back on the package name of the
 * edition.
 */
const getAddress = () =>
  device.isAndroid
    ? `market://details?id=${BuildSettings.APPLICATION_ID || EditionConfig.androidPackageName}`
    : `${APP_STORE}/us/app/${EditionConfig.appStoreReferUrl}`

/** Lets the driver rate the application. Where the phone has no store, nothing happens. */
export async function openStorePage(): Promise<void> {
  try {
    const address = getAddress()
    if (await Linking.canOpenURL(address)) await Linking.openURL(address)
  } catch (error) {
    console.log('The store page does not open', error)
  }
}
