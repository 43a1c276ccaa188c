import type { ImageURISource } from 'react-native'
import { CountryFlags } from './CountryFlags'
import { countryRows } from './countryRows'

export type CountryRecord = {
  /** Two capital letters. */
  shortName: string
  fullName: string
  /** The dialling prefix with its "+". Several countries may share one. */
  code: string
  flag: ImageURISource | undefined
  currency: string
}

/** All countries and territories, sorted by name. Each call returns new records, which the caller may change. */
export function getCountryList(): CountryRecord[] {
  return countryRows
    .map(([shortName, fullName, code, currency]) => ({
      shortName,
      fullName,
      code,
      flag: CountryFlags[`ic_flag_${shortName.toLowerCase()}`],
      currency,
    }))
    .sort((one, other) => (one.fullName < other.fullName ? -1 : 1))
}
