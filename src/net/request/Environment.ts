import { RunSettings } from '#/base/BuildSettings'

export const ENV_LIVE = 'live'
const ENV_DEV = 'dev'
export const ENV_LOCAL = 'local'

type EnvironmentName = typeof ENV_LIVE | typeof ENV_DEV | typeof ENV_LOCAL

/** The environment that the build runs in. */
export const appConfig = { CURRENT_ENV: (RunSettings.CURRENT_ENV || ENV_LOCAL) as EnvironmentName }

const own = RunSettings.API_BASE_URL || '/api/'

/** Where the back end of each environment answers. A build knows its own and the production one. */
export const baseUrls: Readonly<Record<EnvironmentName, string>> = {
  live: RunSettings.BASE_URL_LIVE || own,
  dev: own,
  local: own,
}

export const APP_BASE_URL = baseUrls[appConfig.CURRENT_ENV]
