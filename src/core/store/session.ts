import { EditionConfig } from '#/config/edition/EditionConfig'
import { CountryFlags } from '#/config/look/CountryFlags'
import { type CountryRecord, getCountryList } from '#/config/look/countries'
import { type Action, RESTORE_SLICES, SET_SESSION_FIELD } from './actions'
import type { SessionRecord } from './SessionRecord'

/** Where the driver's phone is taken to be until he or the configuration says otherwise. */
function firstCountry(): CountryRecord | undefined {
  const { defaultCountryCode } = EditionConfig
  if (defaultCountryCode) return getCountryList().find(({ shortName }) => shortName === defaultCountryCode)
  return { shortName: 'IN', fullName: 'India', code: '+91', flag: CountryFlags.ic_flag_in, currency: 'INR' }
}

export const firstSession = (): SessionRecord => ({
  token: '',
  default_country: firstCountry(),
  isOnline: false,
  language: { id: 1, name: 'English', keyword: 'en' },
  HomeArray: [],
  loginAttempts: [],
  walkthrough_homeSelection: false,
  walkthrough_online: false,
  walkthrough_schedule: false,
  walkthrough_manualRide: false,
  is_engage_registered: false,
})

export function session(state: SessionRecord = firstSession(), action: Action): SessionRecord {
  if (action.type === RESTORE_SLICES) return action.payload.session ?? state
  if (action.type !== SET_SESSION_FIELD) return state
  return { ...state, [action.payload.key]: action.payload.value }
}
