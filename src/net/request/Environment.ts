import { RunSettings } from '#/base/BuildSettings'

export const ENV_LIVE = 'live'
const ENV_DEV = 'dev'
export const ENV_LOCAL = 'local'

type EnvironmentName = typeof ENV_LIVE | typeof ENV_DEV | typeof ENV_LOCAL

/** The environment for which the build was made. */
export const appConfig = { CURRENT_ENV: (RunSettings.CURRENT_ENV || ENV_LIVE) as EnvironmentName }

const own = RunSettings.API_BASE_URL || '/api/'

/** The address of each environment's back end. A build knows only its own and the one for production. */
export const baseUrls: Readonly<Record<EnvironmentName, string>> = {
  live: RunSettings.BASE_URL_LIVE || own,
  dev: own,
  local: own,
}

export const APP_BASE_URL = baseUrls[appConfig.CURRENT_ENV]

const socket = { live: RunSettings.MQTT_URL, dev: RunSettings.MQTT_URL, local: RunSettings.MQTT_URL }

/**
 * The address of each environment's broker. They are all the same: a build knows only its own broker, and a page
 * reaches it only by WebSocket. Nothing here uses it. Others may know it by this name, so keep it, but do not build on it.
 * @public
 */
export const wsUrls = { socket, mqtt: socket }
