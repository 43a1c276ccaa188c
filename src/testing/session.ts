import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { RESTORE_SLICES } from '#/core/store/actions'
import { type SessionRecord, store } from '#/core/store/store'

// For tests: who is signed in, and what his company has switched on.

const { session: freshSession } = store.getState()

/** Starts with a phone on which nobody has signed in yet. `fields` change its session. */
export function startSession(fields: Partial<SessionRecord> = {}): void {
  const session = { ...freshSession, company_config: getDefautDriverConfig(), ...fields }
  store.dispatch({ type: RESTORE_SLICES, payload: { session } })
}

/** A region that contains all places of the tests. */
export const region = {
  geoData: [
    { latitude: -9, longitude: -9 },
    { latitude: -9, longitude: 9 },
    { latitude: 9, longitude: 9 },
    { latitude: 9, longitude: -9 },
  ],
  service_type_ids: '',
  company: { company_uuid: 'own', id: 1, currency: 'USD', type: 0 },
}

/** Signs in a driver whose company has one region, and who has seen the hints on the offline home. */
export function signIn(fields: Partial<SessionRecord> = {}): void {
  const session: SessionRecord = {
    ...freshSession,
    token: 'Token 1',
    is_logged_in: true,
    user: { id: 7, first_name: 'Ada', last_name: 'Marsh' },
    company: { company_uuid: 'own' },
    opearation_region: { geofences: [region] },
    walkthrough_homeSelection: true,
    walkthrough_online: true,
    ...fields,
  }
  store.dispatch({ type: RESTORE_SLICES, payload: { session } })
}

/** The settings of a company that has only these modules. */
export function configOf(...modules: (keyof ReturnType<typeof getDefautDriverConfig>['module_config'])[]) {
  const config = getDefautDriverConfig()
  for (const module of modules) config.module_config[module] = 'Y'
  return config
}
