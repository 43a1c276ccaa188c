import { Linking } from 'react-native'
import { BuildSettings } from '#/base/BuildSettings'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { versionName } from '#/net/getDeviceInfo'
import { AwsUtils } from '#/platform/AwsUtils'
import { exitApp } from '#/platform/application'
import { device } from '#/platform/device'
import { androidPackage, appStoreUpdate } from '#/rules/storePages'
import { Strings } from '#/strings/Strings'
import { isTestEdition } from './isTestEdition'
import { UpdateDialog } from './UpdateDialog'

const versionParts = (version: string) => version.split('.').map(part => Number.parseInt(part, 10) || 0)

/** Whether a version is older than the required one. 1.10.0 is newer than 1.9 and older than 2.0. */
export function isOlder(version: string, required: string): boolean {
  const [ours, theirs] = [versionParts(version), versionParts(required)]
  const differing = theirs.findIndex((part, n) => part !== (ours[n] ?? 0))
  return differing >= 0 && (ours[differing] ?? 0) < (theirs[differing] ?? 0)
}

function offerUpdate(onUpdate: () => void, isForced: boolean): void {
  UpdateDialog.show({
    screen: 'all',
    comesByItself: true,
    title: Strings.update_available,
    message: Strings.formatString(Strings.update_available_msg, EditionConfig.appDisplayName),
    positiveButton: { title: Strings.update_now, onPress: onUpdate },
    negativeButton: isForced ? undefined : { title: Strings.not_now, onPress: () => UpdateDialog.hide() },
  })
}

function checkAndroid({ android_version, android_force_update }: CompanyConfig['app_version']): void {
  AwsUtils.checkForPlayStoreUpdate()
  const required = Number.parseInt(android_version || '0', 10)
  if (!(Number.parseInt(BuildSettings.VERSION_CODE, 10) < required)) return
  const openStore = () => {
    Linking.openURL(`market://details?id=${androidPackage()}`)
    exitApp(Strings.tap_to_reopen)
  }
  offerUpdate(openStore, android_force_update === 'Y')
}

function checkIOS({ ios_version, ios_force_update }: CompanyConfig['app_version']): void {
  if (!ios_version || !EditionConfig.appStoreLinkId || !isOlder(versionName, ios_version)) return
  const openStore = () => Linking.openURL(appStoreUpdate())
  offerUpdate(openStore, ios_force_update === 'Y')
}

/** Offers the driver the newer version that the company asks for, or insists on it. The test edition is left alone. */
export function checkForForceUpdate({ app_version }: CompanyConfig): void {
  if (!app_version || isTestEdition) return
  if (device.isAndroid) checkAndroid(app_version)
  else checkIOS(app_version)
}
