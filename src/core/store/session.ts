import { isSameId } from '#/base/ids'
import { isEmpty } from '#/base/isEmpty'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { CountryFlags } from '#/config/look/CountryFlags'
import { type CountryRecord, getCountryList } from '#/config/look/countries'
import type { UserRecord } from '#/core/records/driver'
import { type Action, RESTORE_SLICES, SET_SESSION_FIELD } from './actions'
import type { SessionRecord } from './SessionRecord'

/** The country whose dialling code the forms show, until the driver chooses another or his network address tells it. */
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

/**
 * The driver's record after a reply from the server. A reply may have only some of the fields, so the others stay. The id
 * must never be lost, because the driver could not go on working without it. An empty record clears all.
 */
function driverAfter(before: UserRecord | undefined, user: UserRecord | undefined): UserRecord | undefined {
  const isSame = user?.id === undefined ? !isEmpty(user) : isSameId(user.id, before?.id)
  return isSame ? { ...before, ...user, id: user?.id ?? before?.id } : user
}

export function session(state: SessionRecord = firstSession(), action: Action): SessionRecord {
  if (action.type === RESTORE_SLICES) return action.payload.session ?? state
  if (action.type !== SET_SESSION_FIELD) return state
  const { key, value } = action.payload
  return {
    ...state,
    [key]: key === 'user' ? driverAfter(state.user, value as UserRecord | undefined) : value,
  }
}
