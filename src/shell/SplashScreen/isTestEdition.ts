import { BuildSettings } from '#/base/BuildSettings'
import { specialCompanies } from '#/config/company/specialCompanies'
import { appConfig, ENV_LIVE } from '#/net/request/Environment'

/** The test edition has no company of its own: a tester signs in by a user's id. Never where real drivers work. */
export const isTestEdition =
  BuildSettings.COMPANY_ID === specialCompanies.test && appConfig.CURRENT_ENV !== ENV_LIVE
