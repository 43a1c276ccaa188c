import { BuildSettings } from '#/base/BuildSettings'
import { isEmpty } from '#/base/isEmpty'
import { EditionConfig } from '#/config/edition/EditionConfig'

const ANDROID_STORE = 'https://play.google.com'
const APP_STORE = 'apps.apple.com'

export const androidPackage = () => BuildSettings.APPLICATION_ID || EditionConfig.androidPackageName

export const appStorePage = (): string => `https://${APP_STORE}/us/app/${EditionConfig.appStoreReferUrl}`

/** An address that opens the store's own application, which can load the update. */
export const appStoreUpdate = (): string =>
  `itms-apps://${APP_STORE}/us/app/id${EditionConfig.appStoreLinkId}?mt=8`

/** The last lines of every invitation: where others can get the application. */
export function StoreLines(): string {
  const android = `Google Play : ${ANDROID_STORE}/store/apps/details?id=${androidPackage()}`
  return isEmpty(EditionConfig.appStoreReferUrl) ? android : `${android}\n\nApple Store : ${appStorePage()}`
}
