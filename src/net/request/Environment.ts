import { RunSettings } from '#/base/BuildSettings'

export const ENV_LIVE = 'live'
const ENV_DEV = 'dev'
export const ENV_LOCAL = 'local'

type EnvironmentName = typeof ENV_LIVE | typeof ENV_DEV | typeof ENV_LOCAL

/** The environment that the build runs in. */
export const appConfig = { CURRENT_ENV: (RunSettings.CURRENT_ENV || ENV_LIVE) as EnvironmentName }

const own = RunSettings.API_BASE_URL || '/api/'

/** Where the back end of each environment answers. A build knows its own and the production one. */
export const baseUrls: Readonly<Record<EnvironmentName, string>> = {
  live: RunSettings.BASE_URL_LIVE || own,
  dev: own,
  local: own,
}

export const APP_BASE_URL = baseUrls[appConfig.CURRENT_ENV]

const socket = { live: RunSettings.MQTT_URL, dev: RunSettings.MQTT_URL, local: RunSettings.MQTT_URL }

/**
 * Where each environment's broker answers: a page has one way to it, and a build knows its own.
 * @public
 */
export const wsUrls = { socket, mqtt: socket }
