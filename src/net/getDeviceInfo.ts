import { BuildSettings, RunSettings } from '#/base/BuildSettings'
import type { DeviceInfo } from '#/core/store/SessionRecord'
import { getIpAddress, getManufacturer, getUniqueId } from '#/platform/deviceIdentity'
// biome-ignore lint/style/noRestrictedImports: The version is written in one place.
import { version } from '../../package.json'
import { lookUp } from './request/lookUp'

/** The version of this build. */
export const versionName = version

/** What the server wants to know of the phone. Rejects if the phone's public address cannot be found out in time. */
export const getDeviceInfo = async (): Promise<DeviceInfo> => ({
  DeviceVersion: BuildSettings.VERSION_CODE,
  DeviceVersionName: versionName,
  DeviceManufacturer: await getManufacturer(),
  DeviceIpAddress: await getIpAddress(),
  DeviceId: await getUniqueId(),
  publicIp: (await lookUp<{ ip: string }>(RunSettings.IP_ECHO_URL, '?format=json')).ip,
})
