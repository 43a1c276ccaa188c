import { BuildSettings } from '#/base/BuildSettings'
import { specialCompanies } from '#/config/company/specialCompanies'
import { appConfig, ENV_LIVE } from '#/net/request/Environment'

/**
 * Whether this is the test edition. It has no company of its own, and a tester signs in with a user's id. In the "live"
 * environment there is none.
 */
export const isTestEdition =
  BuildSettings.COMPANY_ID === specialCompanies.test && appConfig.CURRENT_ENV !== ENV_LIVE
