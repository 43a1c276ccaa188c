import type { Id } from '#/app/store/SessionRecord'
import { store } from '#/app/store/store'
import { BuildSettings } from '#/config/BuildSettings'

/** The driver's company, or that of the build while he has none. */
export const companyId = (): Id =>
  store.getState().session.company?.company_id || BuildSettings.COMPANY_ID || '1'
