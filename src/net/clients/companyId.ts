import { store } from '#/app/core/store/store'
import { BuildSettings } from '#/base/BuildSettings'
import type { Id } from '#/base/ids'

/** The driver's company, or that of the build while he has none. */
export const companyId = (): Id =>
  store.getState().session.company?.company_id || BuildSettings.COMPANY_ID || '1'
