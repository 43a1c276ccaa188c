/*
 * Builds the addresses of the application's store pages from the build settings and the edition,
 * and the text that passes them on.
 */
import { BuildSettings } from '#/base/BuildSettings'
import { isEmpty } from '#/base/isEmpty'
import { EditionConfig } from '#/config/edition/EditionConfig'

const ANDROID_STORE = 'https://play.google.com'
const APP_STORE = 'https://apps.apple.com'

/**
 * With `||`, an empty id in the build also falls back to the edition's.
 */
export const androidPackage = () => BuildSettings.APPLICATION_ID || EditionConfig.androidPackageName

export const appStorePage = (): string => `${APP_STORE}/us/app/${EditionConfig.appStoreReferUrl}`

/** Where others get the application. These lines end every invitation. */
export function StoreLines(): string {
  const android = `Google Play : ${ANDROID_STORE}/store/apps/details?id=${androidPackage()}`
  // An edition without an App Store entry gets the Google line alone.
  return isEmpty(EditionConfig.appStoreReferUrl) ? android : `${android}\n\nApple Store : ${appStorePage()}`
}
